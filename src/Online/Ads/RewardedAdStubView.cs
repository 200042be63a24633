using Engine.Content;
using Engine.Input;
using Engine.Loop;
using Engine.UI;

namespace DorvoBrumo.Ads;

/// <summary>For testers: stands in for a rewarded ad, with one button that grants the reward and one that doesn't.</summary>
public sealed class RewardedAdStubView : Component
{
    static RewardedAdStubView? s_current;

    [Authored] Text m_placement = null!;
    [Authored] Text m_timer = null!;

    Func<bool>? m_stillPending;
    Action<bool>? m_onClosed;
    double m_openedAt;
    int m_shownSeconds = -1;

    /// <summary>
    /// A view that is still open closes without calling back, and so does this one once its request is no longer pending.
    /// </summary>
    public static void Show(string? placement, Func<bool> stillPending, Action<bool> onClosed)
    {
        if (s_current != null) s_current.Dismiss();
        var root = Assets.Load<SceneObject>("features/ads/RewardedAdStub").Clone();
        root.Name = "[Debug] Rewarded Ad Stub";
        Scenes.KeepAcrossLoads(root);
        var view = s_current = root.Get<RewardedAdStubView>()!;
        (view.m_stillPending, view.m_onClosed, view.m_openedAt) = (stillPending, onClosed, Time.SinceStart);
        view.m_placement.Value = "placement: " + (AdText.NullIfEmpty(placement) ?? "-");
    }

    public override void OnUpdate()
    {
        int seconds = (int)(Time.SinceStart - m_openedAt);
        if (seconds != m_shownSeconds) m_timer.Value = $"your ad would be playing here  ({seconds / 60}:{seconds % 60:00})";
        m_shownSeconds = seconds;
        if (m_stillPending?.Invoke() == false) Dismiss();
        else if (PlayerInput.WasPressed(Key.Escape)) Close(false);
    }

    [Callable]
    public void Close(bool rewarded)
    {
        if (m_onClosed is not { } onClosed) return;
        Dismiss();
        onClosed(rewarded);
    }

    void Dismiss()
    {
        m_onClosed = null;
        Owner.Destroy();
    }
}
