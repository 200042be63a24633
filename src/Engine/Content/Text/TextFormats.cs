/*
 * Finds the parser for a type, which turns inline text into a boxed value, or into null if the
 * text is invalid. For looks in a table that starts with the built-in types; for any other type,
 * Create derives a format from what the type is, and the answer is stored for later lookups, even
 * a null one. Numbers are read in the invariant culture, so the decimal separator is a point
 * whatever the system's language.
 */
using System.Collections.Concurrent;
using System.Globalization;
using System.Numerics;
using System.Reflection;
using System.Runtime.CompilerServices;
using Engine.Maths;

namespace Engine.Content;

/// <summary>The parsers of inline values in content files: numbers, vectors ("1 2 3"), colours, enum names, curves.</summary>
static class TextFormats
{
    /// <summary>
    /// These entries take precedence over the rules in Create. Without its own, a Quaternion would
    /// count as a struct of four floats and be read as raw components, not angles, and a Vector3
    /// would refuse the lone number that fills it, as "2" gives (2, 2, 2).
    /// </summary>
    static readonly ConcurrentDictionary<Type, TextFormat?> s_formats = new()
    {
        [typeof(string)] = new("text", static t => t),
        [typeof(bool)] = new("true or false", static t => bool.TryParse(t, out bool b) ? b : null),
        [typeof(float)] = new("a number", Number<float>),
        [typeof(double)] = new("a number", Number<double>),
        [typeof(int)] = new("a whole number", Number<int>),
        [typeof(long)] = new("a whole number", Number<long>),
        [typeof(uint)] = new("a whole number from 0 on", Number<uint>),
        [typeof(ushort)] = new("a whole number from 0 to 65535", Number<ushort>),
        [typeof(byte)] = new("a whole number from 0 to 255", Number<byte>),
        [typeof(Vector2)] = new("2 numbers, or one for both",
            static t => Number<float>(t) is float f ? new Vector2(f) : Row<Vector2>(t)),
        [typeof(Vector3)] = new("3 numbers, or one for all",
            static t => Number<float>(t) is float f ? new Vector3(f) : Row<Vector3>(t)),
        [typeof(Vector4)] = new("4 numbers, or one for all",
            static t => Number<float>(t) is float f ? new Vector4(f) : Row<Vector4>(t)),
        [typeof(Quaternion)] = new("angles about x, y and z, or one about z", Rotation),
        [typeof(Color)] = new("a colour such as #FFB61E, #FFB61E80, ink or \"ink 35%\"",
            static t => Palette.TryRead(t, out var color) ? color : null),
        [typeof(Curve)] = new("keys such as \"0 0, 0.5 1.2, 1 1\"", CurveText.Read),
        [typeof(Gradient)] = new("colours such as \"ink, 0.3 white, 1 #FFFFFF00\"", GradientText.Read),
    };

    /// <summary>Null if the type has no such form.</summary>
    public static TextFormat? For(Type type) => s_formats.GetOrAdd(type, static t => Create(t));

    /// <summary>The type of that name that can have a file of its own, such as Curve.</summary>
    public static Type? KindNamed(string name) => s_formats.Keys.FirstOrDefault(type => type.IsClass && type.Name == name);

    static TextFormat? Create(Type type)
    {
        // A nullable type can share the format of its inner type, because a boxed float also
        // unboxes to a float?.
        if (Nullable.GetUnderlyingType(type) is { } inner) return For(inner);
        if (type.IsEnum) return EnumFormat(type);
        // Comes before the float count, so a struct of floats that parses itself keeps its own
        // form. OwnFormat is called by reflection because static abstract members are reached
        // through a type parameter.
        if (type.GetInterfaces().Any(static i => i.IsGenericType && i.GetGenericTypeDefinition() == typeof(ITextValue<>)))
            return (TextFormat)Method(nameof(OwnFormat), type).Invoke(null, null)!;
        // The delegate binds Row to this struct once, so parsing needs no reflection. A struct of
        // a Vector2 and a float expects "3 numbers".
        if (type.IsValueType && CountFloats(type) is > 0 and var count)
            return new TextFormat($"{count} numbers", Method(nameof(Row), type).CreateDelegate<Func<string, object?>>());
        return null;
    }

    static TextFormat OwnFormat<T>() where T : ITextValue<T> =>
        new(T.Expected, static t => T.TryRead(t, out var value) ? value : null);

    /// <summary>
    /// Looks up a private generic method by name alone, so an overload of OwnFormat or Row would
    /// make the lookup ambiguous and throw.
    /// </summary>
    static MethodInfo Method(string name, Type type) =>
        typeof(TextFormats).GetMethod(name, BindingFlags.Static | BindingFlags.NonPublic)!.MakeGenericMethod(type);

    /// <summary>
    /// Names match in any case, and several can be joined by commas. Empty text fails the letter
    /// test, since its first character defaults to '\0'.
    /// </summary>
    static TextFormat EnumFormat(Type type)
    {
        string names = string.Join(", ", Enum.GetNames(type));
        string expected = (type.IsDefined(typeof(FlagsAttribute), false) ? "some of " : "one of ") + names;

        // Numbers are rejected: they would parse as enum values, and be unreadable in the file.
        return new TextFormat(expected, t =>
            char.IsLetter(t.FirstOrDefault()) && Enum.TryParse(type, t, true, out object? value) ? value : null);
    }

    /// <summary>
    /// Out of range is invalid too: "300" gives null for a byte, "-1" for a uint. Whole numbers
    /// accept "2.0" but not "2.5".
    /// </summary>
    static object? Number<T>(string text) where T : struct, INumberBase<T> =>
        T.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var number) ? number : null;

    /// <summary>Fills a struct that holds nothing but floats, in their order.</summary>
    static object? Row<T>(string text) where T : struct
    {
        int count = Unsafe.SizeOf<T>() / sizeof(float), i = 0;
        Span<float> numbers = stackalloc float[count];
        foreach (var range in text.AsSpan().SplitAny(" \t\r\n"))
        {
            var word = text.AsSpan(range);
            // Repeated spaces leave empty pieces, which don't count as numbers.
            if (word.IsEmpty) continue;
            // The count is tested before the write, so a fourth word for a Vector3 returns null
            // instead of running past the buffer.
            if (i == count || !float.TryParse(word, NumberStyles.Float, CultureInfo.InvariantCulture, out numbers[i++]))
                return null;
        }

        // Reinterprets the floats as the struct, which holds only if T has no other fields;
        // CountFloats ensures that for types from Create. Too few numbers give null.
        return i == count ? Unsafe.As<float, T>(ref numbers[0]) : null;
    }

    /// <summary>
    /// A lone number fails as a Vector3 and is then taken as the turn about z: "90" becomes 0, 0,
    /// 90. Two numbers give null.
    /// </summary>
    static object? Rotation(string text) =>
        Row<Vector3>(text) is Vector3 angles ? Angles.FromEuler(angles)
        : Number<float>(text) is float turn ? Angles.FromEuler(0, 0, turn)
        : null;

    /// <summary>0 if the struct holds anything else.</summary>
    static int CountFloats(Type type)
    {
        int count = 0;
        foreach (var field in type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic))
        {
            var part = field.FieldType;
            // Nested structs are counted through their own fields. Primitives must not be, as an
            // int's only instance field is again an int and the recursion would not end.
            int inner = part == typeof(float) ? 1 : part.IsValueType && !part.IsPrimitive ? CountFloats(part) : 0;
            if (inner == 0) return 0;
            count += inner;
        }

        return count;
    }
}

/// <summary>The parser of one type's inline values.</summary>
/// <param name="Expected">For error messages, such as "a number".</param>
/// <param name="Parse">Returns null if the text is invalid.</param>
sealed record TextFormat(string Expected, Func<string, object?> Parse);
