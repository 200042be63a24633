using Foundation.Sequences;

namespace Core.LiveOps;

/// <summary>The button that a feature has in the menu now. The flows in the queue and the feature's screen follow it.</summary>
public sealed class MenuButtonSlot<TButton> where TButton : Component
{
    readonly string m_featureName;
    readonly FeatureScreen? m_screen;
    readonly HashSet<MenuFlow> m_hosts = [];
    TButton? m_button;

    /// <param name="featureName">For the log, such as "Dart Night".</param>
    /// <param name="screen">Gets the button if it is an <see cref="IMenuButtonScreen{TButton}"/>.</param>
    public MenuButtonSlot(string featureName, FeatureScreen? screen = null)
    {
        (m_featureName, m_screen) = (featureName, screen);
        if (screen != null) screen.Built += Link;
    }

    public TButton? Button => m_button != null ? m_button : null;

    /// <summary>The last attached button wins. Where it has no flow for a host, the flow of the one before stays.</summary>
    public void Attach(TButton? button, params ReadOnlySpan<(MenuFlow Host, ISequence? Flow)> flows)
    {
        if (button == null) return;
        if (m_button != null && m_button != button)
        {
            string article = "AEIOU".Contains(m_featureName[0]) ? "An" : "A";
            Log.Warning(
                $"[UIController] {article} {m_featureName} menu button is already attached — the new instance replaces it.",
                button);
        }

        m_button = button;
        foreach (var (host, flow) in flows)
        {
            host.Graft(flow);
            m_hosts.Add(host);
        }

        Link(m_screen?.Existing);
    }

    /// <summary>Takes the button and its flows away, if it is the attached one.</summary>
    public void Detach(TButton button)
    {
        if (!ReferenceEquals(m_button, button)) return;
        m_button = null;
        foreach (var host in m_hosts) host.ClearRuntimeChildren();
        m_hosts.Clear();
        Link(m_screen?.Existing);
    }

    void Link(SceneObject? screen)
    {
        if (screen != null && screen.TryGet(out IMenuButtonScreen<TButton>? linked)) linked.MenuButton = Button;
    }
}

/// <summary>A feature's screen that refreshes the feature's button in the menu.</summary>
public interface IMenuButtonScreen<TButton> where TButton : Component
{
    TButton? MenuButton { get; set; }
}
