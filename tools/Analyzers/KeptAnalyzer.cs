/*
 * Works out at the start of a compilation which types end up in saved data, then checks the
 * members of those types. Reach walks from the three roots through property types, array elements
 * and type arguments and fills the set of kept types. Check then runs for each named type in that
 * set and reports at most one error per member. A compilation without the roots in its own source
 * gets no checks.
 */
using System.Collections.Generic;
using System.Collections.Immutable;
using System.Linq;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.Diagnostics;

namespace Vandor.Analyzers;

/// <summary>Reports data that would be lost when the server restarts. Accounts, heroes and the realm are saved by their public properties,
/// and so are the records inside them. Anything else in such a record must be marked as not saved on purpose.</summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class KeptAnalyzer : DiagnosticAnalyzer
{
    static readonly DiagnosticDescriptor Rule = new(
        "VND005",
        "Data in a saved record that isn't saved",
        "'{0}' is lost when the server restarts: make it a property, 'public {1} {2} {{ get; set; }}', or mark it [{3}] if it isn't needed after that",
        "Correctness",
        DiagnosticSeverity.Error,
        isEnabledByDefault: true
    );

    static readonly DiagnosticDescriptor Tuple = new(
        "VND006",
        "Tuple in a saved record",
        "'{0}' is empty after the server has restarted, because the parts of a tuple aren't saved: use a 'record struct' instead",
        "Correctness",
        DiagnosticSeverity.Error,
        isEnabledByDefault: true
    );

    static readonly string[] Roots = ["Account", "Character", "Realm"];

    public override ImmutableArray<DiagnosticDescriptor> SupportedDiagnostics { get; } = ImmutableArray.Create(Rule, Tuple);

    public override void Initialize(AnalysisContext context)
    {
        context.ConfigureGeneratedCodeAnalysis(GeneratedCodeAnalysisFlags.None);
        context.EnableConcurrentExecution();
        context.RegisterCompilationStartAction(static start =>
        {
            // The set is filled completely before the symbol action is registered and is just read
            // afterwards. That order matters, because the actions may run concurrently and a
            // HashSet has no locking.
            var kept = new HashSet<ITypeSymbol>(SymbolEqualityComparer.Default);
            foreach (var root in Roots)
                if (start.Compilation.GetTypeByMetadataName("Vandor.LocalServer." + root) is { } type)
                    Reach(type, kept);
            if (kept.Count > 0)
                start.RegisterSymbolAction(
                    c =>
                    {
                        if (kept.Contains((ITypeSymbol)c.Symbol))
                            Check(c, (INamedTypeSymbol)c.Symbol);
                    },
                    SymbolKind.NamedType
                );
        });
    }

    /// <summary>Adds the type and the types of all its saved properties, as far as they are declared in this project.</summary>
    static void Reach(ITypeSymbol type, HashSet<ITypeSymbol> kept)
    {
        if (type is IArrayTypeSymbol array)
            Reach(array.ElementType, kept);
        if (type is not INamedTypeSymbol named)
            return;
        // Type arguments come before the tests below, because the outer type is often not from
        // this project: List<Item> itself is left out, but Item has to be reached. The parts of a
        // tuple are found in the same way.
        foreach (var part in named.TypeArguments)
            Reach(part, kept);
        // Add returns false for a type that was seen before, which ends the recursion when records
        // refer to each other. The original definition is stored, so Slot<int> is kept as Slot<T>,
        // the form in which the symbol action gets a declared type.
        if (
            named.TypeKind is TypeKind.Enum
            || named.IsTupleType
            || named.DeclaringSyntaxReferences.IsEmpty
            || !kept.Add(named.OriginalDefinition)
        )
            return;
        foreach (var property in named.GetMembers().OfType<IPropertySymbol>())
            if (!property.IsStatic && !IsMarked(property, "JsonIgnoreAttribute"))
                Reach(property.Type, kept);
    }

    /// <summary>
    /// Compares the simple class name, so a mark counts from whichever namespace it comes.
    /// </summary>
    static bool IsMarked(ISymbol symbol, string name) => symbol.GetAttributes().Any(mark => mark.AttributeClass?.Name == name);

    static void Check(SymbolAnalysisContext context, INamedTypeSymbol type)
    {
        // The field behind an auto-property is implicitly declared and is skipped here, so such a
        // property is judged once, as a property. Constants count as static and are skipped too.
        foreach (var member in type.GetMembers().Where(static member => !member.IsStatic && !member.IsImplicitlyDeclared))
            if (member is IFieldSymbol field && !IsMarked(field, "FleetingAttribute"))
                Report(field, field.Type, "Fleeting");
            else if (member is IPropertySymbol property && IsAuto(type, property) && !IsMarked(property, "JsonIgnoreAttribute"))
                if (!ComesBack(type, property))
                    Report(property, property.Type, "JsonIgnore");
                else if (HoldsTuple(property.Type))
                    context.ReportDiagnostic(Diagnostic.Create(Tuple, property.Locations[0], type.Name + "." + property.Name));

        void Report(ISymbol member, ITypeSymbol of, string mark) =>
            context.ReportDiagnostic(
                Diagnostic.Create(
                    Rule,
                    member.Locations[0],
                    type.Name + "." + member.Name,
                    of.ToDisplayString(SymbolDisplayFormat.MinimallyQualifiedFormat),
                    member.Name,
                    mark
                )
            );
    }

    /// <summary>
    /// The compiler ties the backing field to its property through AssociatedSymbol. A computed
    /// property has no such field and holds no data that could be lost.
    /// </summary>
    static bool IsAuto(INamedTypeSymbol type, IPropertySymbol property) =>
        type.GetMembers().OfType<IFieldSymbol>().Any(field => SymbolEqualityComparer.Default.Equals(field.AssociatedSymbol, property));

    /// <summary>
    /// A value can be restored through JsonInclude, a public setter or a constructor parameter with
    /// the same name. The name is compared without case, so a public get-only Name passes if a
    /// constructor takes name.
    /// </summary>
    static bool ComesBack(INamedTypeSymbol type, IPropertySymbol property) =>
        IsMarked(property, "JsonIncludeAttribute")
        || property.DeclaredAccessibility == Accessibility.Public
            && (
                property.SetMethod is { DeclaredAccessibility: Accessibility.Public }
                || type.InstanceConstructors.Any(made =>
                    made.Parameters.Any(part => string.Equals(part.Name, property.Name, System.StringComparison.OrdinalIgnoreCase))
                )
            );

    /// <summary>
    /// Looks inside arrays and type arguments at any depth: for List&lt;(int, string)[]&gt; it goes
    /// from the list to the array and from there to the tuple.
    /// </summary>
    static bool HoldsTuple(ITypeSymbol type) =>
        type is IArrayTypeSymbol array
            ? HoldsTuple(array.ElementType)
            : type is INamedTypeSymbol named && (named.IsTupleType || named.TypeArguments.Any(HoldsTuple));
}
