using System.Text.Json;
using System.Text.Json.Nodes;
using System.Xml.XPath;
using Engine.Loop;

namespace Driver;

/// <summary>Printing and asserting the values of topics.</summary>
static class TopicCommands
{
    static readonly Dictionary<string, double> s_noted = [];

    [Command("print", "how the game stands, as one line of JSON")]
    static void Print(Session session) => Console.WriteLine(Topic.Summary(session));

    [Command("print PATH", "one topic, or a value of it")]
    static void Print(Session session, string path) => Console.WriteLine($"{path}: {Topic.ToJson(Topic.Read(session, path))}");

    [Command("expect PATH VALUE", "such as player.coins 1025; a list has to contain it; none is null or an empty list")]
    static void Expect(Session session, string path, string value) => Expect(session, path, node => Is(node, value));

    [Command("expect PATH not VALUE")]
    static void ExpectNot(Session session, string path, string value) => Expect(session, path, node => !Is(node, value));

    [Command("expect PATH above NUMBER")]
    static void ExpectAbove(Session session, string path, float number) => Expect(session, path, node => NumberOf(node) > number);

    [Command("expect PATH below NUMBER")]
    static void ExpectBelow(Session session, string path, float number) => Expect(session, path, node => NumberOf(node) < number);

    [Command("expect PATH from FILE FORMULA...", "the number that an XPath makes of a content file's prizes or prices")]
    static void ExpectFrom(Session session, string path, string file, string formula)
    {
        var content = new XPathDocument(Path.Combine(App.ContentFolder, $"{file}.xml")).CreateNavigator();
        double number = (double)content.Evaluate($"number({formula})");
        Expect(session, path, node => NumberOf(node) == number, $", not {number}");
    }

    [Command("note PATH", "remembers a number, until the program ends")]
    static void Note(Session session, string path) =>
        s_noted[path] = NumberOf(Topic.Read(session, path)) ?? throw new ScriptException($"{path} is no number.");

    [Command("expect PATH within FACTOR", "it is at most so many times the noted number")]
    static void ExpectWithin(Session session, string path, float factor)
    {
        if (!s_noted.TryGetValue(path, out double before)) throw new ScriptException($"\"note {path}\" has to come first.");
        double? now = NumberOf(Topic.Read(session, path));
        Console.WriteLine($"{path}: from {before} to {now}");
        if (!(now <= before * factor)) throw session.Failure($"{path} has grown from {before} to {now}");
    }

    [Command("until PATH VALUE SECONDS", "as in expect, such as: until screens PlayPopup 5")]
    static void Until(Session session, string path, string value, float seconds)
    {
        bool isSo = session.TryRunUntil(() => Is(Topic.Read(session, path), value), seconds);
        string hint = !isSo && path == "screens" ? ScreenTopics.WhyNot(value) : "";
        Expect(session, path, node => Is(node, value), hint);
    }

    static void Expect(Session session, string path, Func<JsonNode?, bool> isRight, string hint = "")
    {
        if (path == "texts" && session.Progress.Look == Look.Turkish) return;
        var node = Topic.Read(session, path);
        if (!isRight(node)) throw session.Failure($"{path} is {Topic.ToJson(node)}{hint}");
    }

    static bool Is(JsonNode? node, string value) => node switch
    {
        null or JsonArray { Count: 0 } => value == "none",
        JsonArray list => list.Any(item => Is(item, value)),
        _ when Values.TryParseNumber(value, out double number) => NumberOf(node) == number,
        _ => string.Equals(TextOf(node), value, StringComparison.OrdinalIgnoreCase),
    };

    static double? NumberOf(JsonNode? node) =>
        node != null && Values.TryParseNumber(TextOf(node), out double number) ? number : null;

    static string TextOf(JsonNode node) => node.GetValueKind() == JsonValueKind.String ? node.ToString() : Topic.ToJson(node);
}
