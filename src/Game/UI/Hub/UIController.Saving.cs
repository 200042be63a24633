using Core.Texts;
using Core.UI;

namespace Core;

/// <summary>Tells the player that progress can't be saved: once, and again only if it could meanwhile.</summary>
public sealed partial class UIController
{
    /// <summary>A virus scanner, say, may get in the way for a moment.</summary>
    const float FailingSavesGraceSeconds = 3;

    float m_failingSavesSeconds;

    void WarnOfFailingSaves()
    {
        if (!GlobalSave.IsFailing) m_failingSavesSeconds = 0;
        if (!GlobalSave.IsFailing || m_failingSavesSeconds >= FailingSavesGraceSeconds || LoadingScreen.IsVisible) return;
        m_failingSavesSeconds += TimeUtility.UnscaledDeltaTime;
        if (m_failingSavesSeconds >= FailingSavesGraceSeconds) ShowWarningText(Loc.Get("common.cannot_save"));
    }
}
