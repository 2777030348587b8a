/*
 * Takes each reported IDE0051 diagnostic back to the member it was raised for, and withdraws it if
 * the member's name or an attribute on it shows that it is called in another way. A diagnostic
 * that leads to no source tree or declared symbol stays in force.
 */
using System.Collections.Immutable;
using System.Linq;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.Diagnostics;

namespace Vandor.Analyzers;

/// <summary>
/// Suppressor of "unused private member" for members that are called by name: packet handlers, resets of statics, and members with an attribute.
/// </summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class FoundByName : DiagnosticSuppressor
{
    static readonly SuppressionDescriptor Called = new("VNDS01", "IDE0051", "It is called by its name");
    /// <summary>
    /// StaticsAnalyzer starts its search from the same three names, so a new kind of reset method
    /// has to be added in both places.
    /// </summary>
    static readonly string[] Resets = ["ForgetHero", "ForgetSession", "ResetStatics"];

    public override ImmutableArray<SuppressionDescriptor> SupportedSuppressions { get; } = ImmutableArray.Create(Called);

    public override void ReportSuppressions(SuppressionAnalysisContext context)
    {
        foreach (var diagnostic in context.ReportedDiagnostics)
            if (
                diagnostic.Location.SourceTree is { } tree
                && tree.GetRoot(context.CancellationToken).FindNode(diagnostic.Location.SourceSpan) is var node
                && context.GetSemanticModel(tree).GetDeclaredSymbol(node, context.CancellationToken) is { } member
                && (
                    Resets.Contains(member.Name)
                    || member.Name.StartsWith("Recv") && member.ContainingType.Name == "GameZoneScene"
                    || !member.GetAttributes().IsEmpty
                )
            )
                context.ReportSuppression(Suppression.Create(Called, diagnostic));
    }
}
