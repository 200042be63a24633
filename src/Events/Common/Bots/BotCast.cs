using Core.UI;

namespace Core.LiveOps;

/// <summary>Chooses the rivals of a round. Whoever is met again looks the same, since that follows from the list of names.</summary>
public static class BotCast
{
    /// <summary>
    /// The first have an avatar of their own, and those after them at least another frame. Nobody has the player's name, unless there
    /// is no other.
    /// </summary>
    /// <param name="below">Picks a random number from 0 up to, but not including, the given one.</param>
    /// <param name="without">Who isn't to take part.</param>
    /// <returns>Views wrap the look around to an avatar and a frame.</returns>
    public static List<(string Name, int Look)> Draw(
        IReadOnlyList<string> names, Func<int, int> below, IEnumerable<string>? without = null)
    {
        if (!LivelyBots.AreOn)
            return [.. BotRoll.Shuffled(names.Index(), below).Select(static entry => (entry.Item, entry.Index))];

        string[] absent = [PlayerProfile.Name, .. without ?? []];
        var free = names.Index().Where(entry => !absent.Contains(entry.Item));
        var rivals = BotRoll.Shuffled(free.Any() ? free : names.Index(), below).Select(static entry => new Member(
            entry.Item, entry.Index, AvatarView.Wrap(entry.Index, AssetResourceManager.KnownIcons),
            AvatarView.Wrap(entry.Index, AssetResourceManager.KnownFrames)));
        var player = new Member(PlayerProfile.Name, 0, AssetResourceManager.ValidIcon(PlayerProfile.Icon),
            AssetResourceManager.ValidFrame(PlayerProfile.Frame));
        var byLook = RepeatsLast(rivals.Prepend(player), static each => (each.Icon, each.Frame));
        return [.. RepeatsLast(byLook, static each => each.Icon).Skip(1).Select(static each => (each.Name, each.Look))];
    }

    /// <summary>The first of each key, then the second, and so on.</summary>
    static IEnumerable<Member> RepeatsLast<TKey>(IEnumerable<Member> members, Func<Member, TKey> key) =>
        members.GroupBy(key).SelectMany(static group => group.Index()).OrderBy(static entry => entry.Index)
            .Select(static entry => entry.Item);

    readonly record struct Member(string Name, int Look, int Icon, int Frame);
}
