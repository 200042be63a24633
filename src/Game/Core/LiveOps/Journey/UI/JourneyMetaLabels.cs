/*
 * Builds a postcard's texts from the background service and the localized strings, and finds the
 * level that unlocks a background by searching the ladder's rungs.
 */
using Core.Texts;

namespace Core.LiveOps.Journey;

/// <summary>The texts on a background's postcard. Each is empty for a background that isn't known.</summary>
public static class JourneyMetaLabels
{
    public static string FormatLevel(int unlockLevel) => Loc.Get("_journeyLevel", ("level", unlockLevel));

    public static string FormatChapterName(string? metaId) => MetaBackgroundService.Instance.GetChapterName(metaId);

    public static string FormatPlaceName(string? metaId) =>
        MetaBackgroundService.Instance.Catalog.TryGet(metaId, out var entry) ? Loc.Get(entry.NameKey) : "";

    public static bool TryGetUnlockLevel(string? metaId, out int unlockLevel)
    {
        // If several rungs give the same background, the first in ladder order decides the level.
        var found = JourneyService.Instance.Milestones.FirstOrDefault(rung => rung.HasBackground && rung.MetaId == metaId);
        unlockLevel = found?.UnlockLevel ?? 0;
        return found != null;
    }
}
