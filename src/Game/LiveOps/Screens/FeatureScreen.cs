using Core.Analytics;
using Core.UI;

namespace Core.LiveOps;

/// <summary>A screen of an event or offer, which declares it as an extension of <see cref="UIController"/>.</summary>
public class FeatureScreen(string template, ScreenLayer layer = ScreenLayer.Screens) : ScreenSlot(template, layer)
{
    string? m_builtFrom;

    /// <summary>Raised with the new object, before it is first shown.</summary>
    public event Action<SceneObject>? Built;

    /// <summary>Notifies the feature after the screen is built, just before it is shown.</summary>
    public Action<OpenCause>? Opening { get; init; }

    /// <summary>If false, showing a screen that is already shown doesn't count as an opening.</summary>
    public bool CountsEveryShow { get; init; } = true;

    /// <summary>The smaller screens that go with this one.</summary>
    public IReadOnlyList<ScreenSlot> ClosesAlso { get; init; } = [];

    /// <summary>While it returns false, the screen can be closed only by closing all popups.</summary>
    public Func<bool>? CanClose { get; init; }

    /// <summary>For a feature with skins: the template of the present one, or null if that has no such screen.</summary>
    public Func<string?>? Skin { get; init; }

    /// <summary>What to log when the present skin has no such screen.</summary>
    public Func<string>? SkinError { get; init; }

    /// <summary>The screen is built, and either shown or of the present skin: none is ever replaced under the player.</summary>
    public bool IsCurrent => Existing != null && (IsShown || !IsOutdated);

    protected override string? WantedTemplate => Skin != null ? Skin() : Template;

    protected override bool IsOutdated => m_builtFrom != WantedTemplate;

    public override bool Show(bool show = true) => Show(show, OpenCause.Manual);

    /// <returns>
    /// Whether it is shown now. A screen that can't be built, or whose feature is switched off, doesn't notify its feature.
    /// </returns>
    public bool Show(bool show, OpenCause cause)
    {
        if (!show) return base.Show(false);
        var screen = Ensure();
        if (screen == null || (screen.TryGet(out IFeatureView? view) && !view.MayOpen)) return false;
        if (CountsEveryShow || !IsShown) Opening?.Invoke(cause);
        return base.Show();
    }

    protected override void Close(bool atOnce)
    {
        if (Existing == null || CanClose?.Invoke() == false) return;
        base.Close(atOnce);
        foreach (var companion in ClosesAlso)
        {
            if (atOnce) companion.CloseAtOnce();
            else companion.Close();
        }
    }

    protected override void OnBuilt(SceneObject screen)
    {
        m_builtFrom = WantedTemplate;
        if (screen.TryGet(out IFeatureView? view)) view.Slot = this;
        if (Skin != null) Log.Message($"[UIController] Built '{screen.Name}' for the skin of {m_builtFrom}.");
        Listeners.Notify(Built, screen);
    }

    protected override void ReportMissing()
    {
        if (WantedTemplate == null && SkinError != null) Log.Error(SkinError());
        else base.ReportMissing();
    }
}

/// <summary>A screen as its <see cref="FeatureScreen"/> sees it.</summary>
public interface IFeatureView
{
    FeatureScreen? Slot { get; set; }

    /// <summary>False while the feature is switched off.</summary>
    bool MayOpen { get; }
}
