using Mono.Cecil;

namespace Toolbox.Tests;

/// <summary>
/// Which methods, properties and events of the game's assemblies nothing uses: not the program, and by name neither its content nor
/// the toolbox, the tools or a test.
/// </summary>
static class Callers
{
    static readonly string[] s_otherSources = ["src/Toolbox", "tests", "tools"];

    /// <param name="folder">Of the program's assemblies.</param>
    /// <param name="project">Of the whole project, with the sources.</param>
    public static IEnumerable<string> FindUncalled(string folder, string project)
    {
        var all = Reach.Assemblies.SelectMany(name => ModuleDefinition.ReadModule(Path.Combine(folder, name)).Types)
            .SelectMany(WithNested).ToList();
        var words = s_otherSources.SelectMany(source => WordsIn(Path.Combine(project, source), "*.cs"))
            .Concat(WordsIn(Path.Combine(project, "content"), "*.xml")).ToHashSet();
        var called = new HashSet<string>();
        foreach (var method in all.SelectMany(static type => type.Methods))
        {
            if (!method.HasBody) continue;
            foreach (var instruction in method.Body.Instructions)
            {
                // What is found by reflection stands in a text, most often as a nameof.
                if (instruction.Operand is string text) words.Add(text);
                else if (instruction.Operand is MethodReference other && KeyOf(other) != KeyOf(method)) called.Add(KeyOf(other));
            }
        }

        return from type in all
               where !type.FullName.Contains('<')
               from name in UncalledIn(type, called).Distinct()
               where !words.Contains(name)
               select $"{type.FullName}.{name}";
    }

    static IEnumerable<string> UncalledIn(TypeDefinition type, HashSet<string> called)
    {
        var properties = type.Properties.Where(property => !IsMarked(property) && !IsUsed(property.GetMethod, property.SetMethod));
        var events = type.Events.Where(each => !IsUsed(each.AddMethod, each.RemoveMethod));
        var methods = type.Methods.Where(method => !method.IsSpecialName && !method.IsConstructor && !IsGenerated(method)
            && !method.Name.Contains('.') && !IsUsed(method));

        // An extension property is a plain method.
        return properties.Concat<IMemberDefinition>(events).Concat(methods).Select(static member => member.Name.Replace("get_", ""));

        bool IsUsed(params MethodDefinition?[] methods) =>
            methods.Any(method => method != null && (method.IsVirtual || IsMarked(method) || called.Contains(KeyOf(method))));
    }

    static IEnumerable<TypeDefinition> WithNested(TypeDefinition type) => type.NestedTypes.SelectMany(WithNested).Prepend(type);

    static IEnumerable<string> WordsIn(string folder, string pattern) =>
        Directory.EnumerateFiles(folder, pattern, SearchOption.AllDirectories)
            .SelectMany(static file => Reach.Word().Matches(File.ReadAllText(file)).Select(static match => match.Value));

    /// <summary>The same for every instance of a generic type or method.</summary>
    static string KeyOf(MethodReference method)
    {
        var element = method.GetElementMethod();
        return $"{element.DeclaringType.GetElementType().FullName}.{element.Name}/{element.Parameters.Count}";
    }

    /// <summary>Whoever looks for the attribute uses the member.</summary>
    static bool IsMarked(ICustomAttributeProvider member) => member.CustomAttributes
        .Any(static attribute => attribute.AttributeType.Namespace is not ("System.Runtime.CompilerServices" or "System.Diagnostics"));

    static bool IsGenerated(MethodDefinition method) => method.Name.Contains('<')
        || method.CustomAttributes.Any(static attribute => attribute.AttributeType.Name == "CompilerGeneratedAttribute");
}
