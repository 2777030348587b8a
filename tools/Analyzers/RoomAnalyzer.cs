using System.Collections.Immutable;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.CSharp.Syntax;
using Microsoft.CodeAnalysis.Diagnostics;

namespace Vandor.Analyzers;

/// <summary>Records, rules and what steers the hero work without a window, so they may not name anything that is written in the client's UI
/// folder. What they have to tell the player they say to IScreen. Enumerations are names alone, and may stand with their feature's windows.</summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class RoomAnalyzer : DiagnosticAnalyzer
{
    static readonly DiagnosticDescriptor Rule = new(
        "VND002",
        "A rule that asks a window",
        "'{0}' belongs to the UI: a rule works without it, and tells the player through IScreen",
        "Architecture",
        DiagnosticSeverity.Error,
        isEnabledByDefault: true
    );

    public override ImmutableArray<DiagnosticDescriptor> SupportedDiagnostics { get; } = ImmutableArray.Create(Rule);

    public override void Initialize(AnalysisContext context)
    {
        context.ConfigureGeneratedCodeAnalysis(GeneratedCodeAnalysisFlags.None);
        context.EnableConcurrentExecution();
        context.RegisterSyntaxNodeAction(Check, SyntaxKind.IdentifierName, SyntaxKind.GenericName);
    }

    static bool IsIn(SyntaxTree tree, string folder) => tree.FilePath.Replace('\\', '/').Contains("/src/Client/" + folder + "/");

    static void Check(SyntaxNodeAnalysisContext context)
    {
        var tree = context.Node.SyntaxTree;
        if (!IsIn(tree, "State") && !IsIn(tree, "Control"))
            return;
        if (context.SemanticModel.GetSymbolInfo(context.Node, context.CancellationToken).Symbol is not { } symbol)
            return;
        if (symbol is not (INamedTypeSymbol or IMethodSymbol or IPropertySymbol or IFieldSymbol or IEventSymbol))
            return;
        if (
            (symbol as INamedTypeSymbol ?? symbol.ContainingType) is { TypeKind: TypeKind.Enum }
            || context.Node is IdentifierNameSyntax { IsVar: true }
        )
            return;
        var places = symbol.OriginalDefinition.DeclaringSyntaxReferences;
        if (places.IsEmpty)
            return;
        foreach (var place in places)
            if (!IsIn(place.SyntaxTree, "UI"))
                return;
        context.ReportDiagnostic(Diagnostic.Create(Rule, context.Node.GetLocation(), ((SimpleNameSyntax)context.Node).Identifier.Text));
    }
}
