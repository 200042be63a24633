namespace Foundation.Unmanaged;

/// <summary>Temporary memory: gone at the end of the frame, or of a scope.</summary>
public static partial class UnmanagedMemory
{
    static readonly List<MemoryHandle> s_tempHandles = [];

    static int s_openScopes;

    /// <summary>Frees temporary memory allocated from now on when the scope is disposed of. Scopes can be nested.</summary>
    public static TempScope BeginTempScope() => new(++s_openScopes, s_tempHandles.Count);

    /// <summary>Marks a stretch of code for a debugging allocator. The present ones don't look at it.</summary>
    public static DebugScope BeginDebugScope() => default;

    public static void EndDebugScope(DebugScope scope) => _ = scope;

    internal static void EndTempScope(TempScope scope)
    {
        if (s_openScopes == 0) throw new InvalidOperationException("No temp scopes to end.");
        if (scope.Id != s_openScopes)
            throw new InvalidOperationException("Temp scopes must be ended in the reverse order they were created.");
        s_openScopes--;
        FreeTempHandles(scope.FirstHandle);
    }

    /// <summary>Frees all temporary memory.</summary>
    internal static void Tick()
    {
        FreeTempHandles(0);
        s_stack.ClearStack();
    }

    static void FreeTempHandles(int first)
    {
        for (int i = s_tempHandles.Count - 1; i >= first; i--)
        {
            if (IsValid(s_tempHandles[i])) Free(s_tempHandles[i]);
            s_tempHandles.RemoveAt(i);
        }
    }
}
