using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.CSharp.Syntax;

namespace Analyzers;

/// <summary>
/// Lists the classes that content files can name, so that the game needn't search its assemblies for them at every start.
/// The list is one text, "\nNAME FULLNAME\nNAME FULLNAME...\n", which costs nothing until it is asked.
/// </summary>
[Generator]
public sealed class ContentClassesGenerator : IIncrementalGenerator
{
    internal const string Authored = "Engine.Objects.AuthoredAttribute";
    const string ContentName = "Engine.Content.ContentNameAttribute";

    public void Initialize(IncrementalGeneratorInitializationContext context)
    {
        var lines = context.SyntaxProvider.CreateSyntaxProvider(
            static (node, _) => node is TypeDeclarationSyntax { TypeParameterList: null } type and not InterfaceDeclarationSyntax
                && !type.Modifiers.Any(SyntaxKind.AbstractKeyword) && !type.Modifiers.Any(SyntaxKind.StaticKeyword),
            static (c, cancel) =>
                c.SemanticModel.GetDeclaredSymbol((TypeDeclarationSyntax)c.Node, cancel) is { } type && CanBeWritten(type)
                    ? Line(type)
                    : "")
            .Where(static line => line.Length > 0)
            .Collect()
            .Combine(context.CompilationProvider.Select(
                static (c, _) => c.GetTypeByMetadataName("Engine.Content.ContentTypes") != null));
        context.RegisterSourceOutput(lines, static (output, input) =>
        {
            var (found, knowsContent) = input;
            if (!knowsContent) return;

            // A partial class is met once for each of its files.
            var sorted = new SortedSet<string>(found, System.StringComparer.Ordinal);
            if (sorted.Count == 0) return;
            string classes = string.Join("\\n", sorted);
            output.AddSource("ContentClasses.g.cs", $$"""
                file static class ContentClasses
                {
                    [System.Runtime.CompilerServices.ModuleInitializer]
                    internal static void Register() =>
                        Engine.Content.ContentTypes.Register(typeof(ContentClasses).Assembly, "\n{{classes}}\n");
                }

                """);
        });
    }

    /// <summary>Whatever has authored members or stands for a base class that content may ask for.</summary>
    static bool CanBeWritten(INamedTypeSymbol type)
    {
        if (type.IsAbstract || IsInGenericClass(type)) return false;
        for (var t = type; t != null; t = t.BaseType)
        {
            if (t.ToDisplayString() is "System.Exception" or "System.Attribute") return false;
        }

        if (type.BaseType is { SpecialType: not (SpecialType.System_Object or SpecialType.System_ValueType) }) return true;
        return type.GetMembers()
            .Any(static m => m.GetAttributes().Any(static a => a.AttributeClass?.ToDisplayString() == Authored));
    }

    static bool IsInGenericClass(INamedTypeSymbol type)
    {
        for (var outer = type.ContainingType; outer != null; outer = outer.ContainingType)
        {
            if (outer.IsGenericType) return true;
        }

        return false;
    }

    static string Line(INamedTypeSymbol type)
    {
        var given = type.GetAttributes().FirstOrDefault(static a => a.AttributeClass?.ToDisplayString() == ContentName);
        string name = given?.ConstructorArguments.FirstOrDefault().Value as string ?? type.Name;
        return $"{name} {FullName(type)}";
    }

    /// <summary>As reflection writes it: nested classes follow a plus sign.</summary>
    static string FullName(INamedTypeSymbol type) =>
        type.ContainingType is { } outer ? $"{FullName(outer)}+{type.Name}"
        : type.ContainingNamespace.IsGlobalNamespace ? type.Name
        : $"{type.ContainingNamespace.ToDisplayString()}.{type.Name}";
}
