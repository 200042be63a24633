using Engine.Loop;

namespace Foundation;

/// <summary>The services of others that the game uses on phones. Each is null where there is none: on a desktop.</summary>
public static class OutsideServices
{
    static OutsideServices() => FreshStart.Add(static () => (Firebase, Facebook) = (null, null));

    public static IFirebase? Firebase { get; set; }

    public static IFacebook? Facebook { get; set; }
}
