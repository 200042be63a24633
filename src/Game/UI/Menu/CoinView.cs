using System.Numerics;
using Core.Events;
using Core.Texts;
using Engine.UI;

namespace Core.UI;

/// <summary>
/// A coin counter, and where flying coins land. All counters show the same, in the menu, the shop and a level: the balance without the
/// coins that are still to be revealed (<see cref="LeftOut"/>). A flight holds the number at the old balance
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

    /// <summary>The last one lies on top.</summary>
    static readonly List<CoinView> s_shown = [];

    /// <summary>What a collect animation holds all counters at; null while they follow the balance.</summary>
    static int? s_displayed;

    TweenHandle m_punchHandle;
    int m_punchId;
    Vector3 m_restWorldPosition;

    /// <summary>The sliding bar that the counter stands on, if any.</summary>
    AnimatedUIVisibility? m_edge;

    /// <summary>The one that the player sees; null in a level without a popup.</summary>
    public static CoinView? Seen => s_shown is [.., var top] ? top : null;

    /// <summary>Coins of the balance that no counter shows yet.</summary>
    public static int LeftOut
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            UpdateAll();
        }
    }

    public int CoinValue => m_coinVariable.Value;

    public int ShownBalance => Math.Max(0, CoinValue - LeftOut);

    public bool IsCollectAnimating => s_displayed != null;

    public Text Label => m_coinText;

    public Rect CoinTarget => m_coinTarget != null ? m_coinTarget : m_coinText.Rect;

    /// <summary>While the top bar slides in, this is where the target will come to rest.</summary>
    public Vector3 CoinTargetWorldPosition =>
        AnimatedUIVisibility.AnyAnimatingIn(UIEdge.Top) ? m_restWorldPosition : CoinTarget.Owner.Position;

    public override void OnCreate() => m_coinVariable.AddValueChangedListener(this, invokeImmediately: true);

    public override void OnEnable()
    {
        s_shown.Add(this);
        m_edge = Owner.GetAbove<AnimatedUIVisibility>();
        m_restWorldPosition = CoinTarget.Owner.Position;
        UpdateCoinText();
    }

    /// <summary>The counter's place changes with the window, so it is noted whenever the top bar is at rest.</summary>
    public override void OnLateUpdate()
    {
        if (m_edge != null && m_edge.State == UIVisibilityState.In) m_restWorldPosition = CoinTarget.Owner.Position;
    }

    public override void OnDisable()
    {
        s_shown.Remove(this);
        m_punchId++;
        m_punchHandle.Kill();
        if (m_coinText != null) m_coinText.Owner.LocalScale = Vector3.One;
    }

    public override void OnDestroy() => m_coinVariable.RemoveValueChangedListener(this);

    public void OnEventReceived(ref ChangeEvent<int> evt) => UpdateCoinText();

    public void BeginCollectAnimation(int displayedStart) => HoldAt(displayedStart);

    /// <summary>Never shows more than the player has.</summary>
    public void AddToDisplayed(int delta)
    {
        if (s_displayed is { } displayed) HoldAt((int)Math.Min((long)displayed + delta, CoinValue));
    }

    public void EndCollectAnimation() => HoldAt(null);

    public void UpdateCoinText() =>
        m_coinText.Value = NumberFormat.Grouped(m_ignoreSuppressAuto ? ShownBalance : s_displayed ?? ShownBalance);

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

    static void HoldAt(int? displayed)
    {
        s_displayed = displayed;
        UpdateAll();
    }

    static void UpdateAll()
    {
        foreach (var counter in s_shown) counter.UpdateCoinText();
    }
}
