using Engine.UI;

namespace Core.UI;

/// <summary>
/// While a reward flies to a button, the column stands still and the effect is drawn outside the clipping pill.
/// </summary>
public sealed partial class MenuIconSlider
{
    [Authored] Rect? m_collectIcons;
    [Authored] Rect? m_collectLabels;

    readonly List<(CollectFxLabel Label, SceneObject Button)> m_adoptedLabels = [];
    int m_collectLocks;
    bool m_warnedCollectFxMissing;

    public bool IsCollectLocked => m_collectLocks > 0;

    public static bool IsCollectTargetShown(SceneObject? button)
    {
        var column = ColumnOf(button);
        return column == null || column.IsFullyShown(button);
    }

    /// <summary>Moves the flying icon and the target button's labels out of the pill.</summary>
    /// <returns>The target's column, if it stands in one.</returns>
    public static MenuIconSlider? LiftCollectBurst(SceneObject? icon, SceneObject? target)
    {
        var column = ColumnOf(target);
        if (column == null || icon == null) return null;
        column.WarnIfCollectFxMissing();
        column.AdoptIcon(icon);
        column.AdoptLabels(column.ButtonRootOf(target));
        return column;
    }

    public void AcquireCollectLock()
    {
        if (++m_collectLocks > 1) return;
        m_scrollingToTarget = false;
        UpdateScrollView();
    }

    public void ReleaseCollectLock()
    {
        if (m_collectLocks > 0 && --m_collectLocks == 0) UpdateScrollView();
    }

    void WarnIfCollectFxMissing()
    {
        if (m_warnedCollectFxMissing || (m_collectIcons != null && m_collectLabels != null)) return;
        m_warnedCollectFxMissing = true;
        Log.Warning($"[MenuIconSlider] '{Owner.Name}' has no CollectFx Icons/Labels assigned; collect bursts stay inside the " +
            "buttons and are clipped by the pill in slider mode.", this);
    }

    void AdoptIcon(SceneObject icon)
    {
        if (m_collectIcons == null || icon.Parent == m_collectIcons.Owner) return;
        bool wasFirst = icon.SiblingIndex == 0;
        icon.SetParent(m_collectIcons.Owner, keepWorldPlace: false);
        if (wasFirst) icon.SiblingIndex = 0;
    }

    void AdoptLabels(SceneObject? button)
    {
        if (button == null || m_collectLabels == null) return;
        foreach (var label in button.GetAllBelow<CollectFxLabel>(includeInactive: true))
        {
            label.Owner.SetParent(m_collectLabels.Owner);
            m_adoptedLabels.Add((label, button));
        }
    }

    void DropOrphanedLabels()
    {
        for (int i = m_adoptedLabels.Count - 1; i >= 0; i--)
        {
            var (label, button) = m_adoptedLabels[i];
            if (label != null && button != null) continue;
            if (label != null) label.Owner.Destroy();
            m_adoptedLabels.RemoveAt(i);
        }
    }
}
