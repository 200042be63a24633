/*
 * Works out a tag once, from the target or its type, and puts it before what it sends to
 * EngineLog. Plain messages get it by concatenation, formatted ones through Format, and exceptions
 * by a change to their own message.
 */
using System.Globalization;
using System.Reflection;
using System.Runtime.CompilerServices;
using System.Text;
using Engine.Logging;

namespace Foundation;

/// <inheritdoc cref="ILogger{T}"/>
public sealed class DefaultLogger<T> : ILogger<T>
{
    readonly StringBuilder m_stringBuilder = new(128);
    readonly string m_tag;

    public DefaultLogger(T? target) => m_tag = $"[{FindTag(target)}] ";

    /// <summary>
    /// Format already adds the tag, so it isn't added here.
    /// </summary>
    public void LogFormat(EngineObject? context, string format, params ReadOnlySpan<object?> args) =>
        EngineLog.Message(Format(format, args), Living(context));

    public void Log(object? message, EngineObject? context = null) => EngineLog.Message(m_tag + message, Living(context));

    public void LogError(object? message, EngineObject? context = null) => EngineLog.Error(m_tag + message, Living(context));

    public void LogWarning(object? message, EngineObject? context = null) => EngineLog.Warning(m_tag + message, Living(context));

    public void LogException(Exception exception, EngineObject? context = null)
    {
        // Read from the field: an aggregate's Message appends those of its inner exceptions, which would then double.
        ref string? message = ref MessageOf(exception);
        // The reference points into the exception, so its Message stays tagged for later readers.
        // The prefix check keeps a second logging with the same tag from adding it twice. A null
        // field falls back to the Message property.
        if (message == null || !message.StartsWith(m_tag, StringComparison.Ordinal))
            message = m_tag + (message ?? exception.Message);
        EngineLog.Exception(exception, Living(context));
    }

    public string Format(string format, params ReadOnlySpan<object?> args)
    {
        // The builder is reused, and a failed AppendFormat can leave partial text in it.
        m_stringBuilder.Clear();
        return m_stringBuilder.Append(m_tag).AppendFormat(CultureInfo.InvariantCulture, format, args).ToString();
    }

    public Exception Exception(Exception ex) => ex;

    /// <summary>
    /// Binds to the runtime's private field by name; the call throws if no such field exists.
    /// </summary>
    [UnsafeAccessor(UnsafeAccessorKind.Field, Name = "_message")]
    static extern ref string? MessageOf(Exception exception);

    static EngineObject? Living(EngineObject? context) => context != null ? context : null;

    /// <summary>
    /// The target's own tag or text wins, even when blank. Otherwise a static LOG_TAG declared on T
    /// itself counts, not an inherited one, and the type's name replaces a missing or blank one.
    /// </summary>
    static string FindTag(T? target)
    {
        if (target is ILogTag tagged) return tagged.LogTag;
        if (target is string text) return text;
        var field = typeof(T).GetField(
            "LOG_TAG", BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly);
        string? tag = field?.GetValue(null)?.ToString();
        return string.IsNullOrWhiteSpace(tag) ? PrettyTypeName(typeof(T)) : tag;
    }

    /// <summary>
    /// Calls itself for type arguments, so nested generics are spelled out too: the name for
    /// List&lt;int&gt; ends in &lt;Int32&gt;.
    /// </summary>
    static string PrettyTypeName(Type type)
    {
        if (!type.IsGenericType) return type.Name;
        return $"{type.GetFullNameWithoutGenericArity()}<{string.Join(", ", type.GetGenericArguments().Select(PrettyTypeName))}>";
    }
}
