/*
 * Pairs a booster with the resource for its unlimited window and finds either from the other.
 * Register gives EconomyService one shared applier for all the window types.
 */
using Core.Shop.Data;

namespace Core.Economy;

/// <summary>Windows of time in which a booster may be taken into every level.</summary>
public sealed partial class PreLevelUnlimitedApplier : IResourceApplier
{
    /// <summary>
    /// New pairs go only here, since the tables below derive from this one and must stay below it:
    /// static fields initialize in textual order. Each window may appear once, or ToDictionary
    /// throws on the duplicate key.
    /// </summary>
    static readonly Dictionary<GameResourceType, GameResourceType> s_windowByBooster = new()
    {
        [GameResourceType.Barrage] = GameResourceType.BarrageUnlimited,
    };

    static readonly Dictionary<GameResourceType, GameResourceType> s_boosterByWindow =
        s_windowByBooster.ToDictionary(static pair => pair.Value, static pair => pair.Key);

    static readonly GameResourceType[] s_windowTypes = [.. s_boosterByWindow.Keys];

    public static IReadOnlyList<GameResourceType> WindowTypes => s_windowTypes;

    public static bool IsWindow(GameResourceType type) => s_boosterByWindow.ContainsKey(type);

    /// <summary>
    /// On false, windowType is only the enum's default value, so check the result first.
    /// </summary>
    public static bool TryGetWindow(GameResourceType boosterType, out GameResourceType windowType) =>
        s_windowByBooster.TryGetValue(boosterType, out windowType);

    public static bool TryGetBooster(GameResourceType windowType, out GameResourceType boosterType) =>
        s_boosterByWindow.TryGetValue(windowType, out boosterType);

    public static PreLevelUnlimitedApplier Register(EconomyService economy)
    {
        var applier = new PreLevelUnlimitedApplier();
        foreach (var window in s_windowTypes) economy.RegisterApplier(window, applier);
        return applier;
    }
}
