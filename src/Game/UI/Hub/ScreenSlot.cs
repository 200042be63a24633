using Engine.Content;
using Engine.UI;

namespace Core.UI;

/// <summary>
/// A screen of the hub that is built from its template when it is first needed, and kept. Declaring the slot is all it takes:
/// <c>public ScreenSlot QuitPopup { get; } = new("features/try-again/Quit");</c>
/// </summary>
/// <param name="template">Its root is a stretched rectangle without a canvas.</param>
public class ScreenSlot(string template, ScreenLayer layer = ScreenLayer.Popups)
{
    readonly bool? m_closesWithAll;
    SceneObject? m_object;
    bool m_wasMissed;

    public string Template => template;

    /// <summary>While it is shown, the menu's flows wait and the level counts as covered.</summary>
    public bool Blocks { get; init; } = true;

    /// <summary>Whether <see cref="UIController.CloseAllPopups"/> closes it; defaults to <see cref="Blocks"/>.</summary>
    public bool ClosesWithAll
    {
        get => m_closesWithAll ?? Blocks;
        init => m_closesWithAll = value;
    }

    /// <summary>Null until the screen was first needed.</summary>
    public SceneObject? Existing => m_object != null ? m_object : null;

    /// <summary>What its object is called, built or not.</summary>
    public string? Name
    {
        get
        {
            var screen = m_object != null || WantedTemplate == null ? m_object : LoadTemplate();
            return screen != null ? screen.Name : null;
        }
    }

    /// <summary>The screen's own object is active, regardless of its parents.</summary>
    public bool IsShown => m_object != null && m_object.ActiveSelf;

    protected virtual string? WantedTemplate => template;

    /// <summary>The built screen is out of date; it is rebuilt the next time it is needed while hidden.</summary>
    protected virtual bool IsOutdated => false;

    /// <summary>Builds the screen, inactive, unless it exists. Null if it can't be built now; the next call retries.</summary>
    public SceneObject? Ensure()
    {
        var hub = UIController.Instance;
        if (hub == null) return null;
        if (m_object != null && !m_object.ActiveSelf && IsOutdated) Discard();
        if (m_object != null) return m_object;
        var source = LoadTemplate();
        if (source == null) return null;
        m_object = hub.BuildScreen(source, layer, Blocks, ClosesWithAll);
        m_object.Add<DrawnWhenRead>();
        if (Blocks) m_object.Add<ScreenReport>();
        OnBuilt(m_object);
        return Existing;
    }

    /// <summary>Prepares the screen that will probably be shown next, while the player looks at something else.</summary>
    /// <returns>Whether its pictures are there, so that it can be shown at once.</returns>
    public bool Prepare()
    {
        var screen = Ensure();
        return screen == null || Canvases.Prepare(screen);
    }

    /// <summary>Builds the screen if needed and returns one of its components, to fill it before it is shown.</summary>
    public T? Get<T>() where T : class
    {
        var screen = Ensure();
        return screen != null ? screen.GetBelow<T>(includeInactive: true) : null;
    }

    /// <summary>Opens the screen, in front of its layer, or closes it.</summary>
    /// <returns>Whether it is open now.</returns>
    public virtual bool Show(bool show = true)
    {
        if (!show)
        {
            Close();
            return false;
        }

        var screen = Ensure();
        if (screen == null) return false;
        if (screen.TryGet(out Popup? popup)) popup.Open();
        else if (!screen.ActiveSelf)
        {
            screen.SiblingIndex = screen.Parent!.ChildCount - 1;
            screen.SetActive(true);
        }

        return IsShown;
    }

    /// <summary>Animates it out, if it can. It is shown until that is over.</summary>
    public void Close() => Close(atOnce: false);

    /// <inheritdoc cref="Popup.CloseAtOnce"/>
    public void CloseAtOnce() => Close(atOnce: true);

    /// <summary>Never builds the screen.</summary>
    protected virtual void Close(bool atOnce)
    {
        if (m_object == null) return;
        if (!atOnce && m_object.TryGet(out Popup? popup) && popup.IsOpen) popup.Close();
        else m_object.SetActive(false);
    }

    protected virtual void OnBuilt(SceneObject screen) { }

    protected virtual void ReportMissing() =>
        Log.Warning($"[UIController] There is no template \"{WantedTemplate}\" to show.");

    protected void Discard()
    {
        if (m_object != null) m_object.Destroy();
        m_object = null;
    }

    SceneObject? LoadTemplate()
    {
        var source = WantedTemplate is { } wanted ? Assets.Find<SceneObject>(wanted) : null;
        if (source == null && !m_wasMissed) ReportMissing();
        m_wasMissed = source == null;
        return source;
    }
}

/// <summary>Where a screen is drawn; the number is its canvas's order. Within a layer the one opened last is in front.</summary>
public enum ScreenLayer
{
    /// <summary>The side pages of the menu: above its home page (0), below its bar (20).</summary>
    Pages = 10,

    /// <summary>Features' own screens, over the menu (0) and the HUD (50).</summary>
    Screens = 100,

    Popups = 200,

    /// <summary>Rewards being handed over.</summary>
    Results = 300,

    /// <summary>Tints, notes and progress covers; over the flights (400), under the loading screen (800).</summary>
    Overlays = 500,
}

/// <summary>A screen that opens unexpectedly appears a moment later, instead of holding up the picture.</summary>
sealed class DrawnWhenRead : Component
{
    public override void OnEnable() => Canvases.DrawWhenRead(Owner);
}

/// <summary>Tells analytics when its screen is shown and hidden, by the name of the screen's template.</summary>
sealed class ScreenReport : Component
{
    public override void OnEnable() => UIAnalyticsService.Instance.ReportShown(Owner.Name);

    public override void OnDisable() => UIAnalyticsService.Instance.ReportHidden(Owner.Name);
}
