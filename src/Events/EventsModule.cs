using System.Runtime.CompilerServices;

namespace Core.LiveOps;

/// <summary>Nothing in the game names an event or offer, so the program has to bring them along.</summary>
public static class EventsModule
{
    /// <summary>Makes their classes known to content. To be called before the game starts its services.</summary>
    public static void Connect() => RuntimeHelpers.RunModuleConstructor(typeof(EventsModule).Module.ModuleHandle);
}
