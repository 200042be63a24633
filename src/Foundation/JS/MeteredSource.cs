using System.Text;
using Acornima;
using Acornima.Ast;

namespace Foundation.JS;

/// <summary>
/// Has a script's memory checked after each operation and before each call. The interpreter does so only between statements, and a
/// single one can double a text thirty times: <c>s += s, s += s, …</c>
/// </summary>
static class MeteredSource
{
    /// <summary>Gives its argument back; without one, an empty array.</summary>
    public const string CheckFunction = "__checkMemory";

    /// <exception cref="ParseErrorException">It is no script.</exception>
    /// <exception cref="InvalidDataException">It could get round the checks.</exception>
    public static string Of(string source)
    {
        List<int> brackets = [];
        var options = new ParserOptions
        {
            EcmaVersion = EcmaVersion.Latest,
            ExperimentalESFeatures = ExperimentalESFeatures.All,
            AllowReturnOutsideFunction = true,
            OnToken = (in Token token) => NoteBracket(token, brackets),
        };
        var script = new Parser(options).ParseScript(source);
        List<Insertion> insertions = [];
        HashSet<Node> taggedTexts = [];
        foreach (var node in script.DescendantNodesAndSelf())
        {
            switch (node)
            {
                case WithStatement or Identifier { Name: CheckFunction }:
                    throw new InvalidDataException($"Scripts can use neither 'with' nor '{CheckFunction}'.");
                case CallExpression call:
                    CheckBefore(call, call.Callee, call.Arguments.Count);
                    break;
                case NewExpression creation:
                    CheckBefore(creation, creation.Callee, creation.Arguments.Count);
                    break;
                case TaggedTemplateExpression tagged:
                    taggedTexts.Add(tagged.Quasi);
                    CheckAfter(tagged);
                    break;
                case BinaryExpression or UnaryExpression or AssignmentExpression { Operator: not Operator.Assignment }:
                case TemplateLiteral { Expressions.Count: > 0 } text when !taggedTexts.Contains(text):
                case ArrayExpression array when array.Elements.Any(static element => element is SpreadElement):
                case ObjectExpression copy when copy.Properties.Any(static property => property is SpreadElement):
                    CheckAfter(node);
                    break;
            }
        }

        return Insert(source, insertions);

        void CheckAfter(Node node)
        {
            insertions.Add(new Insertion(node.Start, 2, $" {CheckFunction}("));
            insertions.Add(new Insertion(node.End, 0, ")"));
        }

        // An optional call can't be wrapped, as what follows belongs to it. Its arguments can take in a list of nothing.
        void CheckBefore(Node call, Node callee, int arguments)
        {
            int index = brackets.BinarySearch(callee.End);
            if (index < 0) index = ~index;
            if (index < brackets.Count && brackets[index] < call.End)
                insertions.Add(new Insertion(brackets[index] + 1, 1, $"...{CheckFunction}(){(arguments > 0 ? "," : "")}"));
        }
    }

    static void NoteBracket(in Token token, List<int> brackets)
    {
        if (token is { Kind: TokenKind.Punctuator, Value: "(" }) brackets.Add(token.Start);
    }

    static string Insert(string source, List<Insertion> insertions)
    {
        var text = new StringBuilder(source.Length * 2);
        int done = 0;
        foreach (var insertion in insertions.OrderBy(static each => (each.At, each.Order)))
        {
            text.Append(source, done, insertion.At - done).Append(insertion.Text);
            done = insertion.At;
        }

        return text.Append(source, done, source.Length - done).ToString();
    }

    /// <param name="Order">Among those at the same place.</param>
    readonly record struct Insertion(int At, int Order, string Text);
}
