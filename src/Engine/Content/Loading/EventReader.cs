using Engine.Objects;

namespace Engine.Content;

/// <summary>
/// Reads inline events: "Shop.Open", "Shop.Open(3)", or "Open" for the nearest component above that has such a method. A
/// semicolon separates several calls.
/// </summary>
sealed class EventReader(ContentFile file, ValueReader values, ReferenceFinder references)
{
    public static bool IsEvent(Type type) =>
        type == typeof(AuthoredEvent) || (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(AuthoredEvent<>));

    public bool TryRead(Type type, string text, object? current, Site site, out object? value)
    {
        value = current ?? Activator.CreateInstance(type)!;
        var calls = (List<AuthoredCall>)AuthoredType.Of(type).Find(nameof(AuthoredEvent.Calls))!.Get(value)!;
        var carried = type.IsGenericType ? type.GetGenericArguments()[0] : null;
        calls.Clear();
        foreach (string call in text.Split(';', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries))
        {
            if (ReadCall(call, carried, site) is { } read) calls.Add(read);
        }

        return true;
    }

    /// <param name="carried">The type of the value that the event brings along, if any.</param>
    AuthoredCall? ReadCall(string text, Type? carried, Site site)
    {
        int open = text.IndexOf('(');
        string path = open < 0 ? text : text[..open], argument = open < 0 ? "" : text[(open + 1)..].TrimEnd(')');
        int dot = path.LastIndexOf('.');
        string method = path[(dot + 1)..];
        var receivers = dot < 0 ? ReceiversAbove(site.Own, method) : ReceiversNamed(path[..dot], site);
        if (receivers.Count == 0 && dot >= 0)
        {
            string suggestion = references.SuggestObject(path[..dot]);
            file.Report(site, $"calls \"{text}\", but there is no object \"{path[..dot]}\"{suggestion}");
            return null;
        }

        foreach (var receiver in receivers)
        {
            foreach (var callable in CallableMethod.Of(receiver.GetType()))
            {
                if (callable.Name != method || !Takes(callable, argument, carried)) continue;
                var call = new AuthoredCall { Target = receiver, Method = method };
                bool isWhole = argument.Length == 0
                    || values.TryReadText(callable.ParameterType!, argument, null, site, out call.Argument);
                return isWhole ? call : null;
            }
        }

        var others = receivers.SelectMany(static r => CallableMethod.Of(r.GetType()))
            .Select(static m => m.Name).Where(name => name != method);
        string wanted = argument.Length > 0 ? "with an argument"
            : carried != null ? $"that takes a {carried.Name} or nothing"
            : "without an argument";
        file.Report(site, $"calls \"{text}\", but there is no callable method {method} {wanted}{Suggestion.For(method, others)}");
        return null;
    }

    static bool Takes(CallableMethod method, string argument, Type? carried) =>
        argument.Length > 0 ? method.ParameterType != null
        : method.ParameterType == null || (carried != null && method.ParameterType.IsAssignableFrom(carried));

    /// <summary>The object of that name with its components, or a data asset.</summary>
    List<EngineObject> ReceiversNamed(string path, Site site)
    {
        if (references.FindInTree(site.Own, path, typeof(SceneObject)) is SceneObject o) return [.. o.Components, o];
        if (!ReferenceFinder.HasFile(path)) return [];
        return references.FindAsset(typeof(DataAsset), path, site) is DataAsset asset ? [asset] : [];
    }

    /// <summary>The components of the nearest object, from the own one upwards, of which one has the method.</summary>
    static List<EngineObject> ReceiversAbove(SceneObject? own, string method)
    {
        for (var o = own; !ReferenceEquals(o, null); o = o.Parent)
        {
            foreach (var component in o.Components)
            {
                if (CallableMethod.Of(component.GetType()).Any(m => m.Name == method)) return [.. o.Components];
            }
        }

        return [];
    }
}
