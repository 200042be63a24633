/*
 * Drives JsonWriter token by token and compares the text left in its buffer, with and without
 * layout. A buffer is set before the first token: either an array of fixed size or one that grows
 * through a callback. The writer keeps track of nesting, from which it places commas and refuses
 * tokens that do not fit.
 */
using System.Text.Json;

namespace Toolbox.Tests.Json;

public class JsonWriterTests
{
    [Theory]
    [InlineData(true, "\n{\n    \"a\": \"x\",\n    \"b\": \n    [\n        \"1\",\n        \"2\"\n    ]\n}")]
    [InlineData(false, """{"a":"x","b":["1","2"]}""")]
    public void Commas_and_layout_are_placed_by_the_writer(bool prettyPrint, string expected)
    {
        var settings = JsonWriterSettings.Default;
        settings.PrettyPrint = prettyPrint;
        var writer = new JsonWriter(settings);
        writer.SetBuffer(new byte[100]);

        writer.WriteStartObject();
        writer.WritePropertyName("a");
        writer.WriteValue("x");
        writer.WritePropertyName("b");
        writer.WriteStartArray();
        writer.WriteValue("1");
        writer.WriteValue("2");
        writer.WriteEndArray();
        writer.WriteEndObject();

        Assert.Equal(expected, writer.ToString());
    }

    [Theory]
    [InlineData("\u0001 \t \" \\ / \u007F é \U0001F600", "\\u0001 \\t \\\" \\\\ / \\u007F é \U0001F600")]
    [InlineData("cut \\uD83D", "cut \uFFFD")] // half an emoji
    public void Any_text_gives_valid_json(string text, string expected)
    {
        // Attribute strings are stored as UTF-8, which cannot hold half a surrogate pair, so the
        // row spells it in six plain characters that become one here.
        text = text.Replace("\\uD83D", "\uD83D");
        var writer = new JsonWriter(JsonWriterSettings.Default);
        // The empty buffer forces growth at the first write. Array.Resize copies the old content,
        // so text written earlier survives.
        writer.SetBuffer([], (old, required) =>
        {
            Array.Resize(ref old, required);
            return old;
        });

        writer.WriteStartObject();
        writer.WritePropertyName(text);
        writer.WriteValue(text);
        writer.WriteEndObject();

        Assert.Equal($"\n{{\n    \"{expected}\": \"{expected}\"\n}}", writer.ToString());
        JsonDocument.Parse(writer.GetResultSpan().ToArray());
    }

    [Fact]
    public void Misplaced_tokens_are_refused()
    {
        var writer = new JsonWriter(new JsonWriterSettings { MaxDepth = 2 });
        // One byte holds just the opening brace. The two refused writes must therefore use no
        // space, and the closing brace finds 0 bytes left.
        writer.SetBuffer(new byte[1]);
        Refuses(() => writer.WriteValue("x"), "JsonWriter: Writing value not allowed here.");
        Refuses(() => writer.WritePropertyName("x"), "JsonWriter: Writing key outside of an object.");

        writer.WriteStartObject();
        Refuses(writer.WriteStartObject, "JsonWriter: Cannot begin an object here.");
        Refuses(writer.WriteEndObject, "JsonWriter: Out of capacity. Requested: 1, Remaining: 0");

        writer.Reset();
        writer.SetBuffer(new byte[100]);
        writer.WriteStartObject();
        // The buffer has room now, but with a depth of 2 the name finds no place on the context
        // stack.
        Refuses(() => writer.WritePropertyName("x"), "JsonWriter: Context stack overflow.");
        Refuses(writer.WriteEndArray, "JsonWriter: Mismatched call to EndArray.");
    }

    static void Refuses(Action write, string message) =>
        Assert.Equal(message, Assert.Throws<InvalidOperationException>(write).Message);
}
