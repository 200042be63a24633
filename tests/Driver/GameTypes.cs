using Core;
using Core.LiveOps;

namespace Driver;

/// <summary>The classes of the game and of its events.</summary>
static class GameTypes
{
    public static IReadOnlySet<Type> All { get; } =
        new[] { typeof(UIController), typeof(EventsModule) }.SelectMany(static type => type.Assembly.GetTypes()).ToHashSet();
}
