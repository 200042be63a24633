using Engine.Content;

namespace Core.UI;

/// <summary>Holds one instance of a template under an anchor, and keeps it for as long as the same one is asked for.</summary>
public sealed class TemplateHolder
{
    string? m_key;
    SceneObject? m_instance;

    /// <summary>Shows the template from its beginning, in place of the one before; without a template, nothing.</summary>
    public void Show(TemplateReference? template, SceneObject? anchor)
    {
        if (anchor == null) return;
        if (m_instance == null || template?.Key != m_key)
        {
            if (m_instance != null) m_instance.Destroy();
            m_key = template?.Key;
            m_instance = template != null ? Assets.Load<SceneObject>(template.Key).Clone(anchor) : null;
        }
        else
        {
            Hide();
        }

        if (m_instance != null) m_instance.SetActive(true);
    }

    public void Hide()
    {
        if (m_instance != null) m_instance.SetActive(false);
    }
}
