using Core.Analytics;
using Core.Texts;
using Engine.UI;

namespace Core.LiveOps.DartNight;

/// <summary>Introduces a night. Closing it in any way joins the player.</summary>
public sealed class DartNightStartPopup : LiveOpsPopup<DartNightService>
{
    [Authored] Text m_introText = null!;

    protected override bool IsInvitation => true;

    [Callable]
    public void OnPlayClicked()
    {
        Feature.NotifyStartPopupJoinClicked();
        Join("manual");
        if (!IsOpen) return;
        Close();
        Hub.DartNightUI.Show(true, OpenCause.Auto);
    }

    [Callable]
    public void OnCloseClicked()
    {
        Feature.NotifyStartPopupCloseClicked();
        Join("auto");
        Close();
    }

    protected override void Refresh() =>
        m_introText.Value = LastResult is { } rank ? Loc.Get("dart_night.again", ("n", rank)) : Loc.Get("dart_night.intro");

    protected override void OnClosed()
    {
        base.OnClosed();
        if (Feature.NeedsStartIntro) Join("auto");
    }

    static void Join(string method)
    {
        Feature.Join(method);
        Feature.AcknowledgeStart();
    }
}
