using Engine.Logging;

namespace Engine.Objects;

/// <summary>One entry of an <see cref="AuthoredEvent"/>: which method of which object to call.</summary>
public sealed class AuthoredCall
{
    /// <summary>A component, a scene object or a data asset.</summary>
    [Authored] public EngineObject Target = null!;

    /// <summary>The name of a method marked with <see cref="CallableAttribute"/>.</summary>
    [Authored] public string Method = "";

    /// <summary>Of the type that the method takes. Without it the method is given the value that the event carries.</summary>
    [Authored] public object? Argument;

    internal void Invoke(object? value)
    {
        // Parts of a screen may be gone by the time another part calls them.
        if (Target == null) return;
        object? argument = Argument ?? value;
        var method = CallableMethod.Find(Target.GetType(), Method, argument?.GetType());
        if (method == null)
        {
            EngineLog.Error($"{Target.GetType().Name} has no callable method {Method}({argument?.GetType().Name}).", Target);
            return;
        }

        try { method.Invoke(Target, argument); }
        catch (Exception e) { EngineLog.CallbackFailed(Target, Method, e); }
    }
}
