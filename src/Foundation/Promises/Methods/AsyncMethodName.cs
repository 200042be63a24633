namespace Foundation.Promises;

/// <summary>Reads "MusicService.PlayAsync" out of the name that the compiler gives an async method's state machine.</summary>
static class AsyncMethodName
{
    public static string Of(Type stateMachineType)
    {
        var owner = stateMachineType.DeclaringType;
        while (owner is { DeclaringType: not null } && owner.Name.StartsWith('<')) owner = owner.DeclaringType;
        var method = MethodOf(stateMachineType.Name);
        return owner is null ? method : $"{WithoutArity(owner.Name)}.{method}";
    }

    /// <summary>The forms are &lt;Method>d__1, &lt;&lt;Method>b__1_0>d for a lambda and &lt;&lt;Method>g__Local|1_0>d.</summary>
    static string MethodOf(string name)
    {
        var start = name.LastIndexOf('<') + 1;
        var end = name.IndexOf('>', start);
        if (start == 0 || end < 0) return WithoutArity(name);
        var method = name[start..end];
        var local = name.IndexOf("g__", end, StringComparison.Ordinal);
        var bar = name.IndexOf('|', end);
        return local < 0 || bar < 0 ? method : $"{method}.{name[(local + 3)..bar]}";
    }

    static string WithoutArity(string name) => name.Split('`')[0];
}
