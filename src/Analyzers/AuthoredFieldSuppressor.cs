using System.Collections.Immutable;
using System.Linq;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.Diagnostics;

namespace Analyzers;

/// <summary>Authored fields get their values from content files, so the compiler's "never assigned" doesn't hold for them.</summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class AuthoredFieldSuppressor : DiagnosticSuppressor
{
    static readonly SuppressionDescriptor s_neverAssigned = new("TOYS001", "CS0649", "The value comes from a content file");

    public override ImmutableArray<SuppressionDescriptor> SupportedSuppressions { get; } = ImmutableArray.Create(s_neverAssigned);

    public override void ReportSuppressions(SuppressionAnalysisContext context)
    {
        foreach (var diagnostic in context.ReportedDiagnostics)
        {
            if (diagnostic.Location.SourceTree is not { } tree) continue;
            var node = tree.GetRoot(context.CancellationToken).FindNode(diagnostic.Location.SourceSpan);
            var field = context.GetSemanticModel(tree).GetDeclaredSymbol(node, context.CancellationToken);
            if (field != null && field.GetAttributes().Any(a => a.AttributeClass?.Name == "AuthoredAttribute"))
                context.ReportSuppression(Suppression.Create(s_neverAssigned, diagnostic));
        }
    }
}
