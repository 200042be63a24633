using Engine.Localization;
using Engine.Objects;

namespace Engine.UI;

/// <summary>A text written as "@key" follows the player's language.</summary>
public sealed partial class Text
{
    bool IsKey => m_hasMarkup && m_text.StartsWith('@');

    string Shown => IsKey && Localization.Localization.TryGet(m_text[1..], out var entry) ? entry.Text : m_text;

    internal static void ChangeLanguage(Locale locale)
    {
        foreach (var text in Scenes.FindComponents<Text>(includeInactive: true))
        {
            if (!text.IsKey) continue;
            text.m_isParsed = false;
            text.SetLayoutDirty();
        }
    }
}
