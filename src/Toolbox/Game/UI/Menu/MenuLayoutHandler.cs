/*
 * Checks at each update whether the group has visible content, and makes the layout element ignore
 * the layout when it has none.
 */
using Engine.UI;
using Engine.UI.Layout;

namespace Core.UI;

/// <summary>Takes a group of buttons out of its layout while none of them is visible.</summary>
public sealed class MenuLayoutHandler : Component
{
    const float MinVisibleAlpha = 0.001f;

    [Authored] LayoutHandlerType m_layoutHandlerType = LayoutHandlerType.ViewBased;
    [Authored] List<SceneObject> m_buttons = [];
    [Authored] CanvasGroup? m_canvasGroup;

    LayoutElement? m_layoutElement;

    public enum LayoutHandlerType
    {
        ViewBased = 0,
        CanvasGroupBased = 1,
    }

    /// <summary>
    /// By view, one active button is enough, and an empty list counts as hidden. By canvas group, a
    /// missing group counts as visible, and an alpha of exactly 0.001 as hidden.
    /// </summary>
    bool IsContentVisible => m_layoutHandlerType == LayoutHandlerType.ViewBased
        ? m_buttons.Exists(static button => button != null && button.IsActive)
        : m_canvasGroup == null || (m_canvasGroup.Owner.IsActive && m_canvasGroup.Alpha > MinVisibleAlpha);

    public override void OnCreate()
    {
        m_layoutElement = Get<LayoutElement>();
        if (m_layoutElement == null) Log.Error($"{Owner.Name} has no layout element", this);
        if (m_canvasGroup == null) m_canvasGroup = Get<CanvasGroup>();
    }

    public override void OnUpdate()
    {
        bool isEmpty = !IsContentVisible;
        // Written only on a change, so a steady state doesn't touch the layout.
        if (m_layoutElement != null && m_layoutElement.IgnoreLayout != isEmpty) m_layoutElement.IgnoreLayout = isEmpty;
    }
}
