using Engine.Content;

namespace Core.UI;

/// <summary>An event's page in the carousel of the <see cref="PlayPopup"/>: the file "play-page" in the event's folder.</summary>
public abstract class PlayPopupPage : DataAsset
{
    [Authored] public TemplateReference Template { get; private set; } = null!;

    /// <summary>Checked each time the popup opens, until the page is built.</summary>
    public abstract bool ShouldBuild { get; }

    /// <summary>Called each time the popup opens. A page with nothing to show switches itself off.</summary>
    public abstract void Refresh(SceneObject page);
}
