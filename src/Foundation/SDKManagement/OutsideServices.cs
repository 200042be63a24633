using Engine.Loop;

namespace Foundation;

/// <summary>The services of others that the game uses on phones. Each is null where the machine has none: a desktop.</summary>
public static class OutsideServices
{
    static OutsideServices() => FreshStart.Add(static () => Firebase = null);

    public static IFirebase? Firebase { get; set; }
}
