/*
 * Gathers facts about the whole compilation and judges them at its end, because a static may be
 * declared in one class and reset through a method of another. One Search is made per compilation:
 * Note collects the statics that might need a reset, while Look records what each method resets
 * and calls and which read-only collections are filled. Report follows the calls from the reset
 * methods and raises an error for the collected statics that it doesn't reach, except read-only
 * ones that are never filled. Without the LastingAttribute type nothing is registered.
 */
using System.Collections.Concurrent;
using System.Collections.Generic;
using System.Collections.Immutable;
using System.Linq;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.Diagnostics;
using Microsoft.CodeAnalysis.Operations;

namespace Vandor.Analyzers;

/// <summary>Reports changing static data that would still hold one hero's values after a switch to another. Such a static must be reset by
/// one of the methods that the client calls for that, or be marked as lasting. Scene objects end with their scene, and read-only
/// collections that are never filled are constant data.</summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class StaticsAnalyzer : DiagnosticAnalyzer
{
    static readonly DiagnosticDescriptor Rule = new(
        "VND004",
        "Static data that is never reset",
        "'{0}' keeps its value when the player switches to another hero: reset it in a 'static void ForgetHero()' of its class (ForgetSession if it "
            + "belongs to a connection, ResetStatics if it lasts until the game restarts), or mark it [Lasting] with the reason",
        "Correctness",
        DiagnosticSeverity.Error,
        isEnabledByDefault: true,
        customTags: WellKnownDiagnosticTags.CompilationEnd
    );

    static readonly ImmutableHashSet<string> Resets = ImmutableHashSet.Create("ResetStatics", "ForgetHero", "ForgetSession");
    static readonly string[] Fillers =
    [
        "Add",
        "Insert",
        "Enqueue",
        "Push",
        "TryAdd",
        "Append",
        "UnionWith",
        "Set",
        "GetValueRefOrAddDefault",
    ];

    public override ImmutableArray<DiagnosticDescriptor> SupportedDiagnostics { get; } = ImmutableArray.Create(Rule);

    public override void Initialize(AnalysisContext context)
    {
        context.ConfigureGeneratedCodeAnalysis(GeneratedCodeAnalysisFlags.None);
        context.EnableConcurrentExecution();
        context.RegisterCompilationStartAction(static start =>
        {
            if (start.Compilation.GetTypeByMetadataName("Vandor.Client.LastingAttribute") is { } lasting)
                new Search(start.Compilation, lasting).Register(start);
        });
    }

    /// <summary>
    /// Holds the findings of one compilation. The actions may run concurrently, so they write to
    /// concurrent collections; Report reads these after the other actions have finished.
    /// </summary>
    sealed class Search(Compilation compilation, INamedTypeSymbol lasting)
    {
        readonly INamedTypeSymbol?[] _sceneTypes =
        [
            compilation.GetTypeByMetadataName("Vandor.Engine.SceneObject"),
            compilation.GetTypeByMetadataName("Vandor.Engine.Component"),
        ];

        /// <summary>
        /// Used as a set of the read-only statics whose contents are changed somewhere; the byte
        /// values have no meaning.
        /// </summary>
        readonly ConcurrentDictionary<ISymbol, byte> _filled = new(SymbolEqualityComparer.Default);

        /// <summary>For each method, the statics that it resets and the methods that it calls.</summary>
        readonly ConcurrentDictionary<ISymbol, ConcurrentBag<ISymbol>> _touched = new(SymbolEqualityComparer.Default);

        readonly ConcurrentBag<ISymbol> _statics = [];

        public void Register(CompilationStartAnalysisContext start)
        {
            start.RegisterSymbolAction(c => Note(c.Symbol), SymbolKind.Field, SymbolKind.Property, SymbolKind.Event);
            start.RegisterOperationAction(
                c => Look(c.Operation, c.ContainingSymbol),
                OperationKind.FieldReference,
                OperationKind.PropertyReference,
                OperationKind.EventReference,
                OperationKind.Invocation
            );
            start.RegisterCompilationEndAction(Report);
        }

        void Note(ISymbol symbol)
        {
            // A mark on the containing type covers its members. Of the properties, those with a
            // backing field count, since a computed one stores nothing itself.
            if (
                symbol is { IsStatic: true, IsImplicitlyDeclared: false }
                && !IsGeneric(symbol.ContainingType)
                && !IsMarked(symbol)
                && !IsMarked(symbol.ContainingType)
                && symbol switch
                {
                    IFieldSymbol field => !field.IsConst && !IsScenic(field.Type) && !IsOfThread(field),
                    IPropertySymbol property => IsAuto(property) && !IsScenic(property.Type),
                    IEventSymbol => true,
                    _ => false,
                }
            )
                _statics.Add(symbol);
        }

        static bool IsGeneric(INamedTypeSymbol? type) => type is not null && (type.IsGenericType || IsGeneric(type.ContainingType));

        /// <summary>
        /// Accepts the attribute itself or one derived directly from it.
        /// </summary>
        bool IsMarked(ISymbol symbol) =>
            symbol
                .GetAttributes()
                .Any(mark =>
                    SymbolEqualityComparer.Default.Equals(mark.AttributeClass, lasting)
                    || SymbolEqualityComparer.Default.Equals(mark.AttributeClass?.BaseType, lasting)
                );

        static bool IsOfThread(IFieldSymbol field) =>
            field.GetAttributes().Any(static mark => mark.AttributeClass?.Name == "ThreadStaticAttribute");

        static bool IsAuto(IPropertySymbol property) =>
            property
                .ContainingType.GetMembers()
                .OfType<IFieldSymbol>()
                .Any(field => SymbolEqualityComparer.Default.Equals(field.AssociatedSymbol, property));

        /// <summary>
        /// Climbs the base types, so a derived component counts too. An engine type that wasn't
        /// found is null in the array and matches nothing.
        /// </summary>
        bool IsScenic(ITypeSymbol type)
        {
            for (ITypeSymbol? one = type; one is not null; one = one.BaseType)
                if (_sceneTypes.Any(scenic => SymbolEqualityComparer.Default.Equals(scenic, one)))
                    return true;
            return false;
        }

        static bool IsReadOnly(ISymbol symbol) => symbol is IFieldSymbol { IsReadOnly: true } or IPropertySymbol { SetMethod: null };

        void Look(IOperation operation, ISymbol method)
        {
            if (operation is IInvocationOperation call)
            {
                // Calls to static methods and local functions are recorded as steps that Report
                // can follow; calls to other instance methods are not. The original definition is
                // used so that a call of Reset<int> leads to the entry for Reset<T>.
                if (call.TargetMethod.IsStatic || call.TargetMethod.MethodKind == MethodKind.LocalFunction)
                    Touch(method, call.TargetMethod.OriginalDefinition);
                return;
            }
            var symbol = ((IMemberReferenceOperation)operation).Member;
            if (!symbol.IsStatic)
                return;
            var isWritten = IsWritten(operation);
            // A property's setter may reset the field behind it.
            if (isWritten && symbol is IPropertySymbol { SetMethod: { } set })
                Touch(method, set);
            // Inside a method with a reset name any mention of the static counts as a reset, even
            // passing it to a helper. Elsewhere it takes an assignment, an increment or decrement,
            // or a call named Clear.
            if (isWritten || Resets.Contains(method.Name) || IsCleared(operation))
                Touch(method, symbol);
            if (IsReadOnly(symbol) && IsFilled(operation))
                _filled.TryAdd(symbol, 0);
        }

        static bool IsCleared(IOperation operation)
        {
            // Array.Clear takes a plain Array, so the argument is wrapped in a conversion.
            while (operation.Parent is IConversionOperation or IArgumentOperation)
                operation = operation.Parent;
            return operation.Parent is IInvocationOperation { TargetMethod.Name: "Clear" };
        }

        void Touch(ISymbol method, ISymbol what) => _touched.GetOrAdd(method, static _ => []).Add(what);

        static bool IsWritten(IOperation operation)
        {
            // In (_a, _b) = (0, 0) each reference sits in a tuple, and the tuple is the target of
            // the assignment, so the climb has to come first. The comparison with Target keeps a
            // static that is merely read on the right side from counting as written.
            while (operation.Parent is ITupleOperation or IConversionOperation)
                operation = operation.Parent;
            return operation.Parent is IAssignmentOperation assignment && assignment.Target == operation
                || operation.Parent is IIncrementOrDecrementOperation;
        }

        /// <summary>
        /// Covers a filling method called on the collection, the collection passed to
        /// GetValueRefOrAddDefault, and a write through an indexer or array element such as
        /// _names[3] = x.
        /// </summary>
        static bool IsFilled(IOperation operation) =>
            operation.Parent switch
            {
                IInvocationOperation call => call.Instance == operation && Fills(call),
                IArgumentOperation { Parent: IInvocationOperation call } => call.TargetMethod.Name == "GetValueRefOrAddDefault",
                IPropertyReferenceOperation { Property.IsIndexer: true } at => IsWritten(at),
                IArrayElementReferenceOperation at => IsWritten(at),
                _ => false,
            };

        /// <summary>
        /// Matches the beginning of the name, so Add also covers AddRange.
        /// </summary>
        static bool Fills(IInvocationOperation call) =>
            Fillers.Any(word => call.TargetMethod.Name.StartsWith(word, System.StringComparison.Ordinal));

        void Report(CompilationAnalysisContext context)
        {
            var back = new HashSet<ISymbol>(SymbolEqualityComparer.Default);
            // Static methods with a reset name are the starting points, in whatever class they
            // are. If ForgetHero calls Drop and Drop sets _target to null, Drop is pushed first
            // and _target is found when Drop is popped. Add returns false for what was already
            // found, so methods that call each other don't loop.
            var open = new Stack<ISymbol>(_touched.Keys.Where(static method => method.IsStatic && Resets.Contains(method.Name)));
            while (open.Count > 0)
                if (_touched.TryGetValue(open.Pop(), out var touched))
                    foreach (var one in touched)
                        if (back.Add(one) && one is IMethodSymbol)
                            open.Push(one);
            // A static that can be assigned is reported whenever no reset reaches it. A read-only
            // one must also have been filled, because otherwise it stays as it was initialised.
            foreach (var symbol in _statics)
                if (!back.Contains(symbol) && (!IsReadOnly(symbol) || _filled.ContainsKey(symbol)))
                    context.ReportDiagnostic(Diagnostic.Create(Rule, symbol.Locations[0], symbol.ContainingType.Name + "." + symbol.Name));
        }
    }
}
