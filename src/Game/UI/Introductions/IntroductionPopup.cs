using Engine.Content;
using Engine.Loop;
using Engine.UI;

namespace Core.UI;

/// <summary>Shows a new kind of toy with its name and a sentence on what it does.</summary>
public sealed class IntroductionPopup : Popup
{
    const string LocTable = "UI";

    readonly TemplateHolder m_icon = new(), m_effect = new();

    [Authored] SceneObject? m_iconAnchor;
    [Authored] SceneObject? m_effectAnchor;
    [Authored] TemplateReference? m_defaultEffect;
    [Authored] LocalizedText? m_title;
    [Authored] LocalizedText? m_body;

    /// <summary>A tap that was meant for the screen before doesn't dismiss it.</summary>
    [Authored] float m_inputLockSeconds = 0.25f;

    double m_inputUnlockTime;

    /// <summary>Completes when the popup is gone, however it was closed.</summary>
    public Promise Show(TemplateReference? iconPrefab, string titleKey, string bodyKey, TemplateReference? effectOverride = null)
    {
        m_icon.Show(iconPrefab, m_iconAnchor);
        m_effect.Show(effectOverride ?? m_defaultEffect, m_effectAnchor);
        SetKey(m_title, titleKey);
        SetKey(m_body, bodyKey);
        m_inputUnlockTime = Time.UnscaledNow + m_inputLockSeconds;
        return ShowAsync();
    }

    [Callable]
    public void Dismiss()
    {
        if (Time.UnscaledNow >= m_inputUnlockTime) Close();
    }

    static void SetKey(LocalizedText? label, string key)
    {
        if (label != null && key.Length > 0) label.SetEntry(LocTable, key);
    }
}
