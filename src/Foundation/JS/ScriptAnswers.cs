using Jint.Native;
using Jint.Native.Object;
using Jint.Runtime.Interop;

namespace Foundation.JS;

/// <summary>Reads what a script has returned. Use it within <see cref="JS.Run"/>, since a member may be a function.</summary>
public static class ScriptAnswers
{
    /// <returns>
    /// A text, number or truth value; an array as an <c>object?[]</c> of those; any other object as it is, so that only the members
    /// that are needed are read from it.
    /// </returns>
    public static object? Read(this JsValue value) => value switch
    {
        IObjectWrapper own => own.Target,
        JsArray array => Enumerable.Range(0, (int)array.Length).Select(i => ReadItem(array[i])).ToArray(),
        _ => ReadItem(value),
    };

    static object? ReadItem(JsValue value) => value is ObjectInstance ? value : value.ToObject();
}
