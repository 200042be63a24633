using System.Numerics;
using Core.Events;
using Core.Texts;
using Engine.UI;

namespace Core.UI;

/// <summary>
/// A coin counter, and where flying coins land. A flight holds the number at the old balance
/// (<see cref="BeginCollectAnimation"/>), counts it up coin by coin and then releases it.
/// </summary>
public sealed class CoinView : Component, IEventHandler<ChangeEvent<int>>
{
    const float PunchScale = 1.15f;
    const float GrowSeconds = 0.07f;
    const float ShrinkSeconds = 0.09f;

    [Authored] IntVariable m_coinVariable = null!;
    [Authored] Text m_coinText = null!;
    [Authored] Rect? m_coinTarget;

    /// <summary>Follow the balance even while a flight holds the number.</summary>
    [Authored] bool m_ignoreSuppressAuto;

    [Authored] bool m_updateTextOnEnable;

    bool m_suppressAuto;
    int m_displayed;
    TweenHandle m_punchHandle;
    int m_punchId;
    Vector3 m_restWorldPosition;

    /// <summary>The sliding bar that the counter stands on, if any.</summary>
    AnimatedUIVisibility? m_edge;

    public int CoinValue => m_coinVariable.Value;

    /// <summary>Coins of the balance that the counter doesn't show yet.</summary>
    public int LeftOut
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            FollowBalance();
        }
    }

    public int ShownBalance => Math.Max(0, CoinValue - LeftOut);

    public bool IsCollectAnimating => m_suppressAuto;

    public Text Label => m_coinText;

    public Rect CoinTarget => m_coinTarget != null ? m_coinTarget : m_coinText.Rect;

    /// <summary>While the top bar slides in, this is where the target will come to rest.</summary>
    public Vector3 CoinTargetWorldPosition =>
        AnimatedUIVisibility.AnyAnimatingIn(UIEdge.Top) ? m_restWorldPosition : CoinTarget.Owner.Position;

    public override void OnCreate() => m_coinVariable.AddValueChangedListener(this, invokeImmediately: true);

    public override void OnEnable()
    {
        m_edge = Owner.GetAbove<AnimatedUIVisibility>();
        m_restWorldPosition = CoinTarget.Owner.Position;
        if (m_updateTextOnEnable) UpdateCoinText();
    }

    public override void OnStart() => FollowBalance();

    /// <summary>The counter's place changes with the window, so it is noted whenever the top bar is at rest.</summary>
    public override void OnLateUpdate()
    {
        if (m_edge != null && m_edge.State == UIVisibilityState.In) m_restWorldPosition = CoinTarget.Owner.Position;
    }

    public override void OnDisable()
    {
        m_punchId++;
        m_punchHandle.Kill();
        if (m_coinText != null) m_coinText.Owner.LocalScale = Vector3.One;
    }

    public override void OnDestroy() => m_coinVariable.RemoveValueChangedListener(this);

    public void OnEventReceived(ref ChangeEvent<int> evt) => FollowBalance();

    public void BeginCollectAnimation(int displayedStart)
    {
        (m_displayed, m_suppressAuto) = (displayedStart, true);
        Show(m_displayed);
    }

    /// <summary>Never shows more than the player has.</summary>
    public void AddToDisplayed(int delta)
    {
        m_displayed = (int)Math.Min((long)m_displayed + delta, CoinValue);
        Show(m_displayed);
    }

    public void EndCollectAnimation()
    {
        m_suppressAuto = false;
        UpdateCoinText();
    }

    public void UpdateCoinText() => Show(ShownBalance);

    /// <summary>Shows the same as another counter, whatever that is held at.</summary>
    public void Follow(CoinView other) => m_coinText.Value = other.m_coinText.Value;

    public void PunchCounter() => PunchAsync().Forget();

    /// <summary>Each punch starts from the normal size, and only the latest one shrinks the text back.</summary>
    public async Promise PunchAsync()
    {
        var text = m_coinText.Owner;
        int id = ++m_punchId;
        m_punchHandle.Kill();
        text.LocalScale = Vector3.One;
        m_punchHandle = text.JTScale(new Vector3(PunchScale), GrowSeconds, JTEase.OutQuad);
        await Promise.Wait(GrowSeconds);
        if (id == m_punchId && text != null) m_punchHandle = text.JTScale(Vector3.One, ShrinkSeconds, JTEase.OutQuad);
    }

    [Callable]
    public void OpenShop() => Service.EventManager.SendEvent(new ShopOpenRequestEvent());

    void FollowBalance()
    {
        if (!m_suppressAuto || m_ignoreSuppressAuto) UpdateCoinText();
    }

    void Show(int coins) => m_coinText.Value = NumberFormat.Grouped(coins);
}
