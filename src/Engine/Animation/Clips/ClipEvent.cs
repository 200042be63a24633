using Engine.Content;
using Engine.Objects;

namespace Engine.Animation;

/// <summary>An animation event: at a time in a clip, calls a method on the animated object's components.</summary>
[ContentName("Event")]
sealed class ClipEvent
{
    /// <summary>Seconds from the clip's start.</summary>
    [Authored] public float Time { get; private set; }

    /// <summary>The name of a method marked with <see cref="CallableAttribute"/>, which takes no argument.</summary>
    [Authored] public string Method { get; private set; } = "";

    /// <summary>A listener may advance the player, which reuses the list, so the list is emptied first.</summary>
    public static void DispatchAll(List<ClipEvent> events, Component player)
    {
        while (events.Count > 0)
        {
            var next = events[0];
            events.RemoveAt(0);
            if (!player.IsDestroyed) player.Owner.Send(next.Method);
        }
    }
}
