using System.Numerics;
using Engine.UI;

namespace Core.UI;

/// <summary>Illustrated pages that follow each other by themselves, each while its segment of a bar fills.</summary>
public sealed partial class Storyboard : Component
{
    [Authored] List<StoryboardPage> m_pages = [];

    /// <summary>One for each page. A page without one waits for a tap.</summary>
    [Authored] List<StoryboardPageIndicator> m_indicators = [];

    /// <summary>Switched off when the player pulls the board away.</summary>
    [Authored] SceneObject? m_parentObject;

    Rect m_rect = null!;
    Vector2 m_startAnchoredPosition;
    bool m_isPaused;
    bool m_isFinished;

    /// <summary>Raised once a showing: after the last page, or when the board is pulled away.</summary>
    public event Action? Finished;

    public int CurrentPageIndex { get; private set; }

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
        Finished?.Invoke();
        if (hideParent && m_parentObject != null) m_parentObject.SetActive(false);
    }
}
