/*
 * Registers a syntax check for each of four forms that test for null without calling the
 * overloaded operators: ?., ??, ??= and is. They all lead to the local function Check, with the
 * expression that is tested and the text that the message shows. Check takes the static type of
 * that expression and reports the whole node if the type is, or derives from, one of the two
 * engine types.
 */
using System.Collections.Immutable;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.CSharp.Syntax;
using Microsoft.CodeAnalysis.Diagnostics;

namespace Vandor.Analyzers;

/// <summary>Reports null tests that ignore whether a scene object is destroyed. A destroyed object or component equals null only by its own
/// == and !=, so ?., ?? and every pattern except `var` are errors.</summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class SceneObjectNullAnalyzer : DiagnosticAnalyzer
{
    static readonly DiagnosticDescriptor Rule = new(
        "VND001",
        "Null test that misses destroyed objects",
        "'{0}' treats a destroyed {1} as alive: compare with == null or != null instead",
        "Correctness",
        DiagnosticSeverity.Error,
        isEnabledByDefault: true
    );

    public override ImmutableArray<DiagnosticDescriptor> SupportedDiagnostics { get; } = ImmutableArray.Create(Rule);

    public override void Initialize(AnalysisContext context)
    {
        context.ConfigureGeneratedCodeAnalysis(GeneratedCodeAnalysisFlags.None);
        context.EnableConcurrentExecution();
        context.RegisterCompilationStartAction(static start =>
        {
            // Both types are looked up once per compilation. If either is missing, no check is
            // registered.
            var sceneObject = start.Compilation.GetTypeByMetadataName("Vandor.Engine.SceneObject");
            var component = start.Compilation.GetTypeByMetadataName("Vandor.Engine.Component");
            if (sceneObject is null || component is null)
                return;

            start.RegisterSyntaxNodeAction(
                c => Check(c, ((ConditionalAccessExpressionSyntax)c.Node).Expression, "?."),
                SyntaxKind.ConditionalAccessExpression
            );
            start.RegisterSyntaxNodeAction(c => Check(c, ((BinaryExpressionSyntax)c.Node).Left, "??"), SyntaxKind.CoalesceExpression);
            start.RegisterSyntaxNodeAction(
                c => Check(c, ((AssignmentExpressionSyntax)c.Node).Left, "??="),
                SyntaxKind.CoalesceAssignmentExpression
            );
            start.RegisterSyntaxNodeAction(
                c =>
                {
                    // A var pattern matches null as well, so it tests nothing and is let through.
                    // Other patterns are reported with their own text, for example 'is not null'.
                    var node = (IsPatternExpressionSyntax)c.Node;
                    if (node.Pattern is not VarPatternSyntax)
                        Check(c, node.Expression, "is " + node.Pattern);
                },
                SyntaxKind.IsPatternExpression
            );

            void Check(SyntaxNodeAnalysisContext c, ExpressionSyntax tested, string how)
            {
                var type = c.SemanticModel.GetTypeInfo(tested, c.CancellationToken).Type;
                // A type parameter has no base type to climb, so its first constraint stands in
                // for it; C# requires a class constraint to come first. Without constraints the
                // type is null and the loop below doesn't run.
                if (type is ITypeParameterSymbol parameter)
                    type = parameter.ConstraintTypes.Length > 0 ? parameter.ConstraintTypes[0] : null;
                for (var t = type; t is not null; t = t.BaseType)
                {
                    if (!SymbolEqualityComparer.Default.Equals(t, sceneObject) && !SymbolEqualityComparer.Default.Equals(t, component))
                        continue;
                    // The message names the type of the tested expression, not the engine type at
                    // which the climb ended.
                    c.ReportDiagnostic(Diagnostic.Create(Rule, c.Node.GetLocation(), how, type!.Name));
                    return;
                }
            }
        });
    }
}
