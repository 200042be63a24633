using System.Text.RegularExpressions;
using Mono.Cecil;

namespace Toolbox.Tests;

/// <summary>
/// Which types of the game's assemblies the program can get to: those that its start and the classes named in content refer to, and
/// whatever these refer to in turn.
/// </summary>
sealed partial class Reach
{
    const string Program = "Desktop.dll";

    static readonly string[] s_assemblies =
        [Program, "Engine.dll", "Foundation.dll", "Online.dll", "World.dll", "Game.dll", "Events.dll", "GameHub.dll"];

    readonly Dictionary<string, TypeDefinition> m_types;
    readonly HashSet<TypeDefinition> m_reached = [];
    readonly Queue<TypeDefinition> m_open = [];

    Reach(string folder, string content)
    {
        m_types = s_assemblies.SelectMany(name => ModuleDefinition.ReadModule(Path.Combine(folder, name)).Types)
            .Where(type => !type.Name.Contains('<')).ToDictionary(type => type.FullName);
        var words = Directory.EnumerateFiles(content, "*.xml", SearchOption.AllDirectories)
            .SelectMany(file => Word().Matches(File.ReadAllText(file)).Select(match => match.Value)).ToHashSet();
        foreach (var type in m_types.Values.Where(
            type => type.Module.Name == Program || IsFoundByBase(type) || NamesOf(type).Any(words.Contains)))
        {
            Take(type);
        }

        while (m_open.TryDequeue(out var type)) Follow(type);
    }

    /// <param name="folder">Of the program's assemblies.</param>
    /// <param name="content">Of its content.</param>
    /// <returns>The names of the types that nothing leads to.</returns>
    public static IEnumerable<string> FindUnreached(string folder, string content)
    {
        var reach = new Reach(folder, content);
        return reach.m_types.Values.Where(type => !reach.m_reached.Contains(type) && !IsExempt(type)).Select(type => type.FullName);
    }

    /// <summary>The compiler copies constants, so nothing refers to a type that has only those.</summary>
    static bool IsExempt(TypeDefinition type) =>
        type.HasFields && !type.HasMethods && type.Fields.All(static field => field.IsLiteral);

    /// <summary>The options panel looks for these.</summary>
    static bool IsFoundByBase(TypeDefinition type) => type.BaseType?.Name == "DebugOptions";

    /// <summary>What a content file can call an object of this type.</summary>
    static IEnumerable<string> NamesOf(TypeDefinition type) => type.IsAbstract || type.IsInterface || type.IsEnum
        ? []
        : type.CustomAttributes.Where(attribute => attribute.AttributeType.Name == "ContentNameAttribute")
            .Select(attribute => ((string)attribute.ConstructorArguments[0].Value).Split('.')[^1])
            .Append(type.Name);

    void Follow(TypeDefinition type)
    {
        Take(type.BaseType);
        foreach (var implemented in type.Interfaces) Take(implemented.InterfaceType);
        foreach (var field in type.Fields) Take(field.FieldType);
        foreach (var inner in type.NestedTypes) Follow(inner);
        foreach (var owner in (IEnumerable<ICustomAttributeProvider>)[type, .. type.Fields, .. type.Properties]) TakeAttributes(owner);
        foreach (var method in type.Methods)
        {
            Take(method);
            TakeAttributes(method);
            if (!method.HasBody) continue;
            foreach (var variable in method.Body.Variables) Take(variable.VariableType);
            foreach (var instruction in method.Body.Instructions) TakeOperand(instruction.Operand);
        }
    }

    void TakeAttributes(ICustomAttributeProvider owner)
    {
        foreach (var attribute in owner.CustomAttributes)
        {
            Take(attribute.AttributeType);
            foreach (var argument in attribute.ConstructorArguments) TakeOperand(argument.Value);
        }
    }

    void TakeOperand(object? operand)
    {
        switch (operand)
        {
            case TypeReference type: Take(type); break;
            case MethodReference method: Take(method); break;
            case FieldReference field:
                Take(field.DeclaringType);
                Take(field.FieldType);
                break;
        }
    }

    void Take(MethodReference method)
    {
        Take(method.DeclaringType);
        Take(method.ReturnType);
        foreach (var parameter in method.Parameters) Take(parameter.ParameterType);
        if (method is GenericInstanceMethod { GenericArguments: var arguments }) foreach (var argument in arguments) Take(argument);
    }

    void Take(TypeReference? type)
    {
        if (type is GenericInstanceType { GenericArguments: var arguments }) foreach (var argument in arguments) Take(argument);
        if (type is TypeSpecification { ElementType: var element }) Take(element);
        else if (type?.DeclaringType is { } outer) Take(outer);
        else if (type != null && m_types.TryGetValue(type.FullName, out var known) && m_reached.Add(known)) m_open.Enqueue(known);
    }

    [GeneratedRegex("[A-Za-z_][A-Za-z0-9_]*")]
    private static partial Regex Word();
}
