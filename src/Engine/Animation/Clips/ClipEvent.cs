using Engine.Content;
using Engine.Logging;
using Engine.Objects;

namespace Engine.Animation;

/// <summary>An animation event: at a time in a clip, calls a method on the animated object's components.</summary>
[ContentName("Event")]
sealed class ClipEvent
{
    /// <summary>Seconds from the clip's start.</summary>
    [Authored] public float Time { get; private set; }

    /// <summary>The name of a method marked with <see cref="CallableAttribute"/>.</summary>
    [Authored] public string Method { get; private set; } = "";

    /// <summary>Written as the method's parameter would be in a content file.</summary>
    [Authored] public string Argument { get; private set; } = "";

    /// <summary>A listener may advance the player, which reuses the list, so the list is emptied first.</summary>
    public static void DispatchAll(List<ClipEvent> events, Component player)
    {
        while (events.Count > 0)
        {
            var next = events[0];
            events.RemoveAt(0);
            if (!player.IsDestroyed) next.Dispatch(player.Owner);
        }
    }

    /// <summary>Calls the method on every component of the object that has it. No receiver is required.</summary>
    void Dispatch(SceneObject o)
    {
        if (Argument.Length == 0)
        {
            o.Send(Method);
            return;
        }

        foreach (var component in o.Components.ToArray())
        {
            foreach (var method in CallableMethod.Of(component.GetType()))
            {
                if (method.Name == Method && method.ParameterType is { } type && !component.IsDestroyed)
                    Call(component, method, type);
            }
        }
    }

    void Call(Component component, CallableMethod method, Type type)
    {
        object? argument = TextFormats.For(type)?.Parse(Argument);
        if (argument == null)
        {
            EngineLog.Error($"A clip calls {component.GetType().Name}.{Method}({Argument}), "
                + $"but it should be {TextFormats.For(type)?.Expected ?? "without an argument"}.", component);
            return;
        }

        try { method.Invoke(component, argument); }
        catch (Exception e) { EngineLog.CallbackFailed(component, Method, e); }
    }
}
