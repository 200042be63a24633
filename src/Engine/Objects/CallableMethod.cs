using System.Collections.Concurrent;
using System.Reflection;
using Engine.Logging;

namespace Engine.Objects;

/// <summary>A method marked with <see cref="CallableAttribute"/>.</summary>
public sealed class CallableMethod
{
    static readonly ConcurrentDictionary<Type, CallableMethod[]> s_methods = new();

    readonly MethodInvoker m_invoker;

    CallableMethod(MethodInfo method)
    {
        Name = method.Name;
        ParameterType = method.GetParameters() switch
        {
            [] => null,
            [var parameter] => parameter.ParameterType,
            _ => throw new InvalidOperationException(
                $"{method.DeclaringType}.{method.Name} is callable with one argument at most."),
        };
        m_invoker = MethodInvoker.Create(method);
    }

    public string Name { get; }

    /// <summary>Null if the method takes no argument.</summary>
    public Type? ParameterType { get; }

    /// <summary>All callable methods of a class, inherited ones included.</summary>
    public static IReadOnlyList<CallableMethod> Of(Type type) => s_methods.GetOrAdd(type, Collect);

    /// <summary>The method that takes such an argument, or else the one of that name without any.</summary>
    public static CallableMethod? Find(Type type, string name, Type? argumentType = null)
    {
        CallableMethod? plain = null;
        foreach (var method in s_methods.GetOrAdd(type, Collect))
        {
            if (method.Name != name) continue;
            if (method.ParameterType is not { } parameter) plain = method;
            else if (argumentType != null && parameter.IsAssignableFrom(argumentType)) return method;
        }

        return plain;
    }

    /// <summary>Calls a component's method of that name, if it has one and was created. What it throws is logged.</summary>
    internal static void Send(Component component, string method, object? argument)
    {
        if (component.IsDestroyed || !component.IsCreated) return;
        var callable = Find(component.GetType(), method, argument?.GetType());
        if (callable == null) return;
        try { callable.Invoke(component, argument); }
        catch (Exception e) { EngineLog.CallbackFailed(component, method, e); }
    }

    /// <summary>The argument is ignored by a method that takes none.</summary>
    public void Invoke(object target, object? argument = null)
    {
        if (ParameterType == null) m_invoker.Invoke(target);
        else m_invoker.Invoke(target, argument);
    }

    static CallableMethod[] Collect(Type type)
    {
        const BindingFlags Own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        var found = new List<CallableMethod>();
        for (var t = type; t != null; t = t.BaseType)
        {
            foreach (var method in t.GetMethods(Own))
            {
                if (!method.IsDefined(typeof(CallableAttribute), inherit: true)) continue;
                var callable = new CallableMethod(method);
                if (!found.Exists(m => m.Name == callable.Name && m.ParameterType == callable.ParameterType)) found.Add(callable);
            }
        }

        return [.. found];
    }
}
