using Core.Options.UI;
using Engine.Content;

namespace Core.Options;

/// <summary>The window of the options panel. Nothing of it is loaded before it is first shown.</summary>
public static class DebugConsole
{
    static List<OptionRow>? s_rows;
    static OptionsPanel? s_panel;

    public static event Action<bool>? VisibilityChanged;

    public static IReadOnlyList<OptionRow> Rows => s_rows ??= OptionRows.Of(DebugOptions.Current!);

    public static bool IsVisible => s_panel != null && s_panel.Owner.ActiveSelf;

    /// <param name="entryCode">Unless it is empty, it has to be typed once before any row is shown.</param>
    public static void Show(string entryCode = "")
    {
        if (IsVisible) return;
        if (s_panel == null)
        {
            s_panel = Assets.Load<SceneObject>("features/options/OptionsPanel").Clone().Get<OptionsPanel>()!;
            Scenes.KeepAcrossLoads(s_panel.Owner);
        }

        s_panel.Open(entryCode);
        Listeners.Notify(VisibilityChanged, true);
    }

    public static void Hide()
    {
        if (!IsVisible) return;
        s_panel!.Owner.SetActive(false);
        Listeners.Notify(VisibilityChanged, false);
    }
}
