/*
 * Silences three compiler warnings about unassigned or unread fields, but only where the field
 * carries the authored attribute. The compiler hands its warnings to ReportSuppressions, which
 * traces each one back to the field declared at its location and answers with the descriptor for
 * that warning's id.
 */
using System.Collections.Immutable;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.Diagnostics;

namespace Analyzers;

/// <summary>Content files and clones write and read authored fields, which the compiler doesn't see.</summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class AuthoredFieldSuppressor : DiagnosticSuppressor
{
    public override ImmutableArray<SuppressionDescriptor> SupportedSuppressions { get; } = ImmutableArray.Create(
        new SuppressionDescriptor("TOY002", "CS0649", "Content files assign the field."),
        new SuppressionDescriptor("TOY003", "CS0169", "Content files assign the field, and clones read it."),
        new SuppressionDescriptor("TOY004", "CS0414", "Clones read the field."));

    public override void ReportSuppressions(SuppressionAnalysisContext context)
    {
        foreach (var diagnostic in context.ReportedDiagnostics)
        {
            if (diagnostic.Location.SourceTree is not { } tree) continue;
            // The warning's span is the field's name, so the node found there is the declarator,
            // from which the semantic model gives the field's symbol.
            var node = tree.GetRoot(context.CancellationToken).FindNode(diagnostic.Location.SourceSpan);
            var field = context.GetSemanticModel(tree).GetDeclaredSymbol(node, context.CancellationToken);
            if (field == null) continue;
            if (!field.GetAttributes().Any(static a => a.AttributeClass?.ToDisplayString() == ContentClassesGenerator.Authored))
                continue;
            // First relies on a descriptor for every id that arrives here: CS0414, for example,
            // picks TOY004.
            context.ReportSuppression(
                Suppression.Create(SupportedSuppressions.First(s => s.SuppressedDiagnosticId == diagnostic.Id), diagnostic));
        }
    }
}
