using System.Numerics;
using Engine.Input;
using Engine.Loop;
using Engine.UI;
using Engine.UI.Events;

namespace Core.UI;

/// <summary>
/// Illustrated pages that follow each other by themselves, each while its segment of a bar fills. A tap turns the page, a held
/// finger pauses, and a pull downwards dismisses the board.
/// </summary>
public sealed class Storyboard : Component
{
    const float TapMaxHoldSeconds = 0.2f;
    const float SpringBackSeconds = 0.1f;

    [Authored] List<StoryboardPage> m_pages = [];

    /// <summary>One for each page. A page without one waits for a tap.</summary>
    [Authored] List<StoryboardPageIndicator> m_indicators = [];

    /// <summary>Switched off when the player pulls the board away.</summary>
    [Authored] SceneObject? m_parentObject;

    /// <summary>The graphic that receives the touches; defaults to the board itself.</summary>
    [Authored] Graphic? m_inputSurface;

    [Authored] float m_closeActionTriggerPullDistance = 100;
    [Authored] float m_minScaleOnDrag = 0.85f;

    Rect m_rect = null!;
    Vector2 m_startAnchoredPosition;
    bool m_isPaused;
    bool m_isFinished;
    bool m_isDragging;
    double m_holdStartTime;
    Vector2 m_dragStartLocal;
    TweenHandle m_positionResetTween;
    TweenHandle m_scaleResetTween;

    /// <summary>Raised once a showing: after the last page, or when the board is pulled away.</summary>
    public event Action? Finished;

    public int CurrentPageIndex { get; private set; }

    /// <summary>A pull is measured in the parent, which doesn't move with it.</summary>
    Rect PullSpace => m_rect.Parent != null ? m_rect.Parent : m_rect;

    public override void OnCreate()
    {
        m_rect = Owner.GetOrAdd<Rect>();
        m_startAnchoredPosition = m_rect.AnchoredPosition;
    }

    public override void OnEnable()
    {
        (m_inputSurface != null ? m_inputSurface.Owner : Owner).GetOrAdd<InputRelay>().Board = this;
        m_isFinished = m_isPaused = m_isDragging = false;
        (m_rect.AnchoredPosition, Owner.LocalScale) = (m_startAnchoredPosition, Vector3.One);
        for (int i = 0; i < m_pages.Count; i++) ClosePage(i);
        OpenPage(0);
    }

    public override void OnUpdate()
    {
        var indicator = GetPageIndicator(CurrentPageIndex);
        if (!m_isPaused && !m_isFinished && indicator != null && indicator.Step()) GoToNextPage();
    }

    public override void OnDisable() => KillResetTweens();

    public StoryboardPage? GetPage(int index) => m_pages.ElementAtOrDefault(index);

    public StoryboardPageIndicator? GetPageIndicator(int index) => m_indicators.ElementAtOrDefault(index);

    public void GoToNextPage()
    {
        if (CurrentPageIndex >= m_pages.Count - 1) Finish(hideParent: false);
        else TurnTo(CurrentPageIndex + 1);
    }

    /// <summary>The first page starts again.</summary>
    public void GoToPreviousPage() => TurnTo(Math.Max(CurrentPageIndex - 1, 0));

    void TurnTo(int index)
    {
        var page = GetPage(CurrentPageIndex);
        if (page != null)
        {
            // It fades over the next one, which may stand behind it in the tree.
            page.Owner.SiblingIndex = page.Owner.Parent!.ChildCount - 1;
            PastLook.Keep(page.Owner);
        }

        ClosePage(CurrentPageIndex);
        OpenPage(index);
    }

    void OpenPage(int index)
    {
        CurrentPageIndex = index;
        var page = GetPage(index);
        if (page != null) page.Open();
        for (int i = 0; i < m_indicators.Count; i++)
        {
            if (m_indicators[i] == null) continue;
            if (i == index) m_indicators[i].StartFill();
            else m_indicators[i].SetFill(i < index ? 1 : 0);
        }
    }

    void ClosePage(int index)
    {
        var page = GetPage(index);
        if (page != null) page.Close();
    }

    void Finish(bool hideParent)
    {
        if (m_isFinished) return;
        m_isFinished = true;
        Listeners.Notify(Finished);
        if (hideParent && m_parentObject != null) m_parentObject.SetActive(false);
    }

    void Press(PointerEvent e) => (m_holdStartTime, m_isPaused) = (Time.UnscaledNow, true);

    void Lift(PointerEvent e) => m_isPaused = false;

    void Tap(PointerEvent e)
    {
        if (m_isFinished || m_isDragging || Time.UnscaledNow - m_holdStartTime > TapMaxHoldSeconds) return;
        bool isRight = m_rect.TryFromScreen(e.PressPosition, out var point) ? point.X >= 0 : e.PressPosition.X >= Screen.Width / 2f;
        if (isRight) GoToNextPage();
        else GoToPreviousPage();
    }

    void BeginPull(PointerEvent e)
    {
        if (m_isFinished) return;
        KillResetTweens();
        m_isPaused = m_isDragging = PullSpace.TryFromScreen(e.PressPosition, out m_dragStartLocal);
    }

    void Pull(PointerEvent e)
    {
        if (!m_isDragging || !PullSpace.TryFromScreen(e.Position, out var point)) return;
        float pull = MathF.Max(m_dragStartLocal.Y - point.Y, 0);
        m_rect.AnchoredPosition = m_startAnchoredPosition - new Vector2(0, pull);
        if (m_rect.Height <= 1e-5f) return;
        float scale = float.Lerp(1, m_minScaleOnDrag, MathF.Min(pull / m_rect.Height, 1));
        Owner.LocalScale = new Vector3(scale, scale, 1);
    }

    void EndPull(PointerEvent e)
    {
        if (!m_isDragging) return;
        m_isPaused = m_isDragging = false;
        if (m_startAnchoredPosition.Y - m_rect.AnchoredPosition.Y >= m_closeActionTriggerPullDistance)
        {
            Finish(hideParent: true);
            return;
        }

        m_positionResetTween = m_rect.JTAnchoredPos(m_startAnchoredPosition, SpringBackSeconds, JTEase.OutQuad);
        m_scaleResetTween = Owner.JTScale(Vector3.One, SpringBackSeconds, JTEase.OutQuad);
    }

    void KillResetTweens()
    {
        m_positionResetTween.Kill();
        m_scaleResetTween.Kill();
    }

    /// <summary>Sits on the input surface, which needn't be a part of the board.</summary>
    sealed class InputRelay : Component, IPointerDown, IPointerUp, IPointerClick, IBeginDrag, IDrag, IEndDrag
    {
        public Storyboard? Board { get; set; }

        public void OnPointerDown(PointerEvent e) => Forward(e, static (board, e) => board.Press(e));

        public void OnPointerUp(PointerEvent e) => Forward(e, static (board, e) => board.Lift(e));

        public void OnPointerClick(PointerEvent e) => Forward(e, static (board, e) => board.Tap(e));

        public void OnBeginDrag(PointerEvent e) => Forward(e, static (board, e) => board.BeginPull(e));

        public void OnDrag(PointerEvent e) => Forward(e, static (board, e) => board.Pull(e));

        public void OnEndDrag(PointerEvent e) => Forward(e, static (board, e) => board.EndPull(e));

        void Forward(PointerEvent e, Action<Storyboard, PointerEvent> handler)
        {
            if (Board != null && Board.IsActiveAndEnabled) handler(Board, e);
        }
    }
}
