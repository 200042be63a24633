using System.Runtime.CompilerServices;
using Core.UI;

namespace Core;

/// <summary>The screens that have been built, and operations on all of them.</summary>
public sealed partial class UIController
{
    /// <summary>Seconds between the end of a rewarded video and the end of its cover.</summary>
    public const float FullScreenProgressHideDelay = 0.5f;

    /// <summary>Has a child named after each <see cref="ScreenLayer"/>.</summary>
    [Authored] SceneObject m_layers = null!;

    /// <summary>Inactive, so that a screen cloned below it runs no callbacks until it is shown.</summary>
    [Authored] SceneObject m_workbench = null!;

    readonly List<SceneObject> m_blockingScreens = [], m_closableScreens = [];
    readonly Dictionary<string, object> m_slots = [];

    /// <summary>Blocks all input while a video or a support page is loading.</summary>
    public ScreenSlot FullScreenProgress { get; } = new("features/hub/Progress", ScreenLayer.Overlays) { Blocks = false };

    /// <summary>The popups and screens that cover the menu or the level, by name.</summary>
    public IEnumerable<string> BlockingScreens =>
        m_blockingScreens.Where(static screen => screen != null && screen.ActiveSelf).Select(static screen => screen.Name);

    /// <summary>A popup or screen covers the menu or the level.</summary>
    public bool IsAnyBlockingUIShown
    {
        get
        {
            foreach (var screen in m_blockingScreens)
            {
                if (screen != null && screen.ActiveSelf) return true;
            }

            return false;
        }
    }

    public static void Deactivate(SceneObject? target)
    {
        if (target != null) target.SetActive(false);
    }

    /// <summary>Switches them off at once; each pending showing ends with its default answer.</summary>
    public void CloseAllPopups()
    {
        foreach (var screen in m_closableScreens.ToArray()) Deactivate(screen);
    }

    /// <summary>Keeps the value of a property that an event adds to the hub as an extension.</summary>
    /// <param name="create">Is called the first time.</param>
    public T Slot<T>(Func<UIController, T> create, [CallerMemberName] string name = "") where T : class
    {
        if (m_slots.TryGetValue(name, out object? slot)) return (T)slot;
        var created = create(this);
        m_slots.Add(name, created);
        return created;
    }

    /// <summary>The parent of a layer's screens, for objects that are drawn among them without being screens.</summary>
    public SceneObject LayerRoot(ScreenLayer layer) => m_layers.Find(layer.ToString())!;

    internal SceneObject BuildScreen(SceneObject template, ScreenLayer layer, bool blocks, bool closesWithAll)
    {
        var screen = template.Clone(m_workbench);
        screen.Name = template.Name;
        screen.SetActive(false);
        screen.SetParent(LayerRoot(layer), keepWorldPlace: false);
        if (blocks) m_blockingScreens.Add(screen);
        if (closesWithAll) m_closableScreens.Add(screen);
        return screen;
    }
}
