using Microsoft.CodeAnalysis;

namespace Analyzers;

/// <summary>
/// Lists the names of all times that are marked as saved, so that they are known before the classes that have them are in use: the
/// machine's clock may have to be corrected first thing at a start.
/// </summary>
[Generator]
public sealed class SavedTimesGenerator : IIncrementalGenerator
{
    public void Initialize(IncrementalGeneratorInitializationContext context)
    {
        var names = context.SyntaxProvider.ForAttributeWithMetadataName("Foundation.Timing.SavedTimeAttribute",
            static (_, _) => true, static (c, _) => NameOf(c.TargetSymbol)).Collect();
        context.RegisterSourceOutput(names, static (output, found) =>
        {
            if (found.IsEmpty) return;
            string list = string.Join(" ", found.Distinct().OrderBy(static name => name, System.StringComparer.Ordinal));
            output.AddSource("SavedTimes.g.cs", $$"""
                file static class SavedTimes
                {
                    [System.Runtime.CompilerServices.ModuleInitializer]
                    internal static void Register() => Foundation.Timing.SavedTimeNames.Register("{{list}}");
                }

                """);
        });
    }

    /// <summary>A constant is a setting's key, and ends in a colon here.</summary>
    static string NameOf(ISymbol member) =>
        member is IFieldSymbol { IsConst: true } constant ? $"{constant.ConstantValue}:" : member.Name;
}
