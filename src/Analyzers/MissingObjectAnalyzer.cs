/*
 * Reports an error wherever one of the language's null tests meets a value whose static type is
 * the engine's base class or derives from it. Initialize looks that class up for each compilation
 * and registers a callback for each kind of operation. CheckConstant and CheckType first sort out
 * which patterns amount to a null test; the operators need no such sorting. Every path ends in
 * Check, which walks up the base types and reports.
 */
using System.Collections.Immutable;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.Diagnostics;
using Microsoft.CodeAnalysis.Operations;

namespace Analyzers;

/// <summary>
/// A destroyed engine object equals null but is not null, so the language's own null tests would let it pass.
/// They do not compile on engine objects; <c>== null</c> and <c>!= null</c> do the right thing.
/// </summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class MissingObjectAnalyzer : DiagnosticAnalyzer
{
    const string BaseClass = "Engine.Objects.EngineObject";

    static readonly DiagnosticDescriptor s_rule = new(
        "TOY001",
        "This null test misses destroyed objects",
        "'{0}' would take a destroyed {1} for a living one; compare with == null or != null instead",
        "Correctness",
        DiagnosticSeverity.Error,
        isEnabledByDefault: true);

    public override ImmutableArray<DiagnosticDescriptor> SupportedDiagnostics { get; } = ImmutableArray.Create(s_rule);

    public override void Initialize(AnalysisContext context)
    {
        context.EnableConcurrentExecution();
        context.ConfigureGeneratedCodeAnalysis(GeneratedCodeAnalysisFlags.None);
        context.RegisterCompilationStartAction(start =>
        {
            // Symbols belong to one compilation, so the class is looked up here and passed on, not
            // kept in a static field. A compilation that doesn't know it gets no callbacks.
            if (start.Compilation.GetTypeByMetadataName(BaseClass) is not { } baseClass) return;
            start.RegisterOperationAction(
                c => Check(c, baseClass, ((IConditionalAccessOperation)c.Operation).Operation.Type, "?."),
                OperationKind.ConditionalAccess);
            start.RegisterOperationAction(
                c => Check(c, baseClass, ((ICoalesceOperation)c.Operation).Value.Type, "??"), OperationKind.Coalesce);
            start.RegisterOperationAction(
                c => Check(c, baseClass, ((ICoalesceAssignmentOperation)c.Operation).Target.Type, "??="),
                OperationKind.CoalesceAssignment);
            // This catches "is not null" too, because the negated pattern contains the same
            // constant pattern.
            start.RegisterOperationAction(c => CheckConstant(c, baseClass), OperationKind.ConstantPattern);
            start.RegisterOperationAction(
                c => CheckType(c, baseClass),
                OperationKind.IsType, OperationKind.TypePattern, OperationKind.DeclarationPattern, OperationKind.RecursivePattern);
        });
    }

    static void CheckConstant(OperationAnalysisContext context, INamedTypeSymbol baseClass)
    {
        var pattern = (IConstantPatternOperation)context.Operation;
        // HasValue must be tested as well: a value that isn't constant also has a null Value.
        if (pattern.Value.ConstantValue is { HasValue: true, Value: null })
            Check(context, baseClass, pattern.InputType, "is null");
    }

    /// <summary>
    /// Whether an object has the type that it is known to have, or a base of that, is a question for null; so is <c>is { }</c>.
    /// </summary>
    static void CheckType(OperationAnalysisContext context, INamedTypeSymbol baseClass)
    {
        // A var pattern matches null and so tests nothing; it falls to the default, whose null
        // type ends the loop below at once. For "is { }" the narrowed type is the input type, so
        // it counts as a null test.
        var (known, tested) = context.Operation switch
        {
            IIsTypeOperation test => (test.ValueOperand.Type, test.TypeOperand),
            IPatternOperation pattern and not IDeclarationPatternOperation { MatchesNull: true } =>
                (pattern.InputType, pattern.NarrowedType),
            _ => default,
        };
        // The walk only goes up from the known type. If Enemy derives from EngineObject, an Enemy
        // tested with "is EngineObject" is reported, but an EngineObject tested with "is Enemy" is
        // not, as that asks for more than null.
        for (var t = known; t != null; t = t.BaseType)
        {
            if (SymbolEqualityComparer.Default.Equals(t, tested)) Check(context, baseClass, known, $"is {tested.Name}");
        }
    }

    static void Check(OperationAnalysisContext context, INamedTypeSymbol baseClass, ITypeSymbol? type, string test)
    {
        // A type parameter has no base type to walk, so its first constraint stands in; C# wants a
        // class constraint written first. The message then names the constraint, not the
        // parameter.
        if (type is ITypeParameterSymbol parameter && parameter.ConstraintTypes.Length > 0) type = parameter.ConstraintTypes[0];
        for (var t = type; t != null; t = t.BaseType)
        {
            if (!SymbolEqualityComparer.Default.Equals(t, baseClass)) continue;
            context.ReportDiagnostic(Diagnostic.Create(s_rule, context.Operation.Syntax.GetLocation(), test, type!.Name));
            return;
        }
    }
}
