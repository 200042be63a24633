using Engine.Objects;

namespace Engine.UI;

/// <summary>Fades everything on and below its object and switches its touches on and off together.</summary>
public sealed class CanvasGroup : Component, IParentChanged
{
    /// <summary>Incremented by a change of any group, which invalidates cached results.</summary>
    public static int Version { get; private set; }

    /// <summary>As <see cref="Version"/>, but fading doesn't count.</summary>
    public static int SwitchVersion { get; private set; }

    /// <summary>Multiplies the opacity of what lies below; from 0 to 1.</summary>
    [Authored]
    public float Alpha
    {
        get;
        set
        {
            if (Set(ref field, Math.Clamp(value, 0, 1))) Version++;
        }
    } = 1;

    /// <summary>Off: buttons and the like below are disabled.</summary>
    [Authored] public bool Interactable { get; set { if (Set(ref field, value)) CountSwitch(); } } = true;

    /// <summary>Off: touches fall through to whatever lies behind.</summary>
    [Authored] public bool BlocksTouches { get; set { if (Set(ref field, value)) CountSwitch(); } } = true;

    /// <summary>The opacity that all groups above an object leave it.</summary>
    public static float AlphaOf(SceneObject o)
    {
        float alpha = 1;
        for (var group = GroupAbove(o); group != null; group = group.Next) alpha *= group.Alpha;
        return alpha;
    }

    /// <summary>No group above the object disables it.</summary>
    public static bool IsInteractable(SceneObject o)
    {
        for (var group = GroupAbove(o); group != null; group = group.Next)
        {
            if (!group.Interactable) return false;
        }

        return true;
    }

    /// <summary>No group above the object lets touches fall through it.</summary>
    public static bool TakesTouches(SceneObject o)
    {
        for (var group = GroupAbove(o); group != null; group = group.Next)
        {
            if (!group.BlocksTouches) return false;
        }

        return true;
    }

    CanvasGroup? Next => GroupAbove(Owner.Parent);

    public override void OnEnable() => Regroup();

    public override void OnDisable() => Regroup();

    void IParentChanged.OnParentChanged() => CountSwitch();

    static CanvasGroup? GroupAbove(SceneObject? o)
    {
        for (; o != null; o = o.Parent)
        {
            var group = o.Get<CanvasGroup>();
            if (group != null && group.Enabled) return group;
        }

        return null;
    }

    void Regroup()
    {
        CountSwitch();
        Canvases.Reorder();
    }

    static void CountSwitch()
    {
        Version++;
        SwitchVersion++;
    }
}
