using System.Collections.Immutable;
using System.Linq;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp.Syntax;
using Microsoft.CodeAnalysis.Diagnostics;

namespace Vandor.Analyzers;

/// <summary>Reports uses of windows in code that has to work without them: helpers, records, rules, the world's packet handlers and the
/// hero's control may not name any type from the client's UI folder. They show things to the player through IScreen. Enumerations are
/// allowed.</summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class RoomAnalyzer : DiagnosticAnalyzer
{
    static readonly DiagnosticDescriptor Rule = new(
        "VND002",
        "Rule that depends on a window",
        "'{0}' belongs to the UI, but helpers, rules and the world must work without it: change the record that the windows show, or show it to the player through a method of IScreen",
        "Architecture",
        DiagnosticSeverity.Error,
        isEnabledByDefault: true
    );

    // Only for records and rules: the rest of the client works with scene objects, which can equal null without being null.
    static readonly DiagnosticDescriptor Nullable = new(
        "VND003",
        "Record or rule without nullable annotations",
        "Records and rules have to declare what can be null: begin '{0}' with '#nullable enable'",
        "Architecture",
        DiagnosticSeverity.Error,
        isEnabledByDefault: true
    );

    public override ImmutableArray<DiagnosticDescriptor> SupportedDiagnostics { get; } = ImmutableArray.Create(Rule, Nullable);

    public override void Initialize(AnalysisContext context)
    {
        context.ConfigureGeneratedCodeAnalysis(GeneratedCodeAnalysisFlags.None);
        context.EnableConcurrentExecution();
        context.RegisterSemanticModelAction(CheckFile);
    }

    static bool IsIn(SyntaxTree tree, string folder) => tree.FilePath.Replace('\\', '/').Contains("/src/Client/" + folder + "/");

    static readonly string[] Windowless = ["Foundation", "State", "Control", "World"];

    static void CheckFile(SemanticModelAnalysisContext context)
    {
        var tree = context.SemanticModel.SyntaxTree;
        if (!Windowless.Any(room => IsIn(tree, room)))
            return;
        var root = tree.GetRoot(context.CancellationToken);
        if (IsIn(tree, "State") && !context.SemanticModel.GetNullableContext(root.FullSpan.End).WarningsEnabled())
            context.ReportDiagnostic(
                Diagnostic.Create(Nullable, root.GetFirstToken().GetLocation(), System.IO.Path.GetFileName(tree.FilePath))
            );
        // Report only the first name in a line: the names after it usually belong to the same window.
        var told = -1;
        foreach (var node in root.DescendantNodes())
            if (
                node is SimpleNameSyntax name and not IdentifierNameSyntax { IsVar: true }
                && IsOfWindows(context, name)
                && name.GetLocation().GetLineSpan().StartLinePosition.Line is var line
                && line != told
            )
            {
                told = line;
                context.ReportDiagnostic(Diagnostic.Create(Rule, name.GetLocation(), name.Identifier.Text));
            }
    }

    static bool IsOfWindows(SemanticModelAnalysisContext context, SimpleNameSyntax name)
    {
        if (
            context.SemanticModel.GetSymbolInfo(name, context.CancellationToken).Symbol is not { } symbol
            || symbol is not (INamedTypeSymbol or IMethodSymbol or IPropertySymbol or IFieldSymbol or IEventSymbol)
            || (symbol as INamedTypeSymbol ?? symbol.ContainingType) is { TypeKind: TypeKind.Enum }
        )
            return false;
        var places = symbol.OriginalDefinition.DeclaringSyntaxReferences;
        return !places.IsEmpty && places.All(static place => IsIn(place.SyntaxTree, "UI"));
    }
}
