/*
 * Builds a tree of scene objects from parsed layout nodes. Make creates an object, adds its
 * components, sets its values and then does the same for its children. A value goes through Set,
 * which tries the short keys first and then the fields of the components, where Assign and Convert
 * turn the text into the field's type. References to other nodes and event bindings are only
 * queued in two lists, so Settle must be called with the root after the outermost Make has
 * returned. Mistakes in a layout are mostly reported through Complain with their place, and
 * building goes on.
 */
using System.Collections;
using System.Globalization;
using System.Numerics;
using System.Reflection;
using Vandor.Engine.UI;

namespace Vandor.Engine;

public static partial class Layouts
{
    sealed class Builder(string source)
    {
        // References and bindings may name nodes that come later in the file, so they are resolved once the whole tree is built.
        readonly List<(SceneObject From, LayoutPlace Place, string Path, Type Type, Action<object?> Set)> _references = [];
        /// <summary>
        /// One entry for each operation to call, with the event's collection that SettleBinding
        /// adds the finished Binding to.
        /// </summary>
        readonly List<(SceneObject From, LayoutPlace Place, string Text, Bindings Bindings)> _bindings = [];

        public SceneObject Make(LayoutNode node, SceneObject? parent)
        {
            // A node without a name is called after its kind, so paths can refer to it that way.
            var made = SceneObject.NewTemplate(node.Name.Length > 0 ? node.Name : node.Kind);
            made.Source = source;
            if (parent is not null)
            {
                made.Transform.SetParent(parent.Transform, keepWorld: false);
                // Only a starting value: the kind's defaults, styles and the node's own values can
                // still change it.
                made.Layer = parent.Layer;
            }
            // Kinds come before component types, so a kind with the same name as a component hides
            // it. If neither is found, the object stays without components but its children are
            // still built.
            if (Kinds.TryGetValue(node.Kind, out var kind))
            {
                foreach (var type in kind.Components)
                    made.Add(type);
                // Defaults are pairs such as "size=100,40" separated by spaces. Each needs a '=',
                // and its value can't contain a space.
                foreach (var pair in kind.Defaults.Split(' ', StringSplitOptions.RemoveEmptyEntries))
                    Set(made, node.Place, pair[..pair.IndexOf('=')], pair[(pair.IndexOf('=') + 1)..]);
            }
            else if (ComponentTypes.Find(node.Kind) is { IsAbstract: false } type)
                made.Add(type);
            else
                Complain(node.Place, $"there is no kind of node '{node.Kind}'");

            // Interface nodes go to the interface camera's layer unless the layout names another one.
            if (made.Layer == 0 && (made.Get<Panel>() != null || made.Get<Widget>() != null || made.Get<UIRoot>() != null))
                made.Layer = Layers.UI;

            // A nested panel is drawn in front of its outer panel unless the layout sets its depth.
            if (parent is not null && made.Get<Panel>() is { } panel && parent.GetInParents<Panel>(inactive: true) is { } outer)
                panel.Depth = outer.Depth + 1;

            // Add the components first: some of the node's values may be theirs.
            foreach (var child in node.Children)
                if (child.Kind[0] == '+')
                    AddComponent(made, child);
            // Styles are applied before the node's own values wherever they stand on the line, so
            // with font=20 in a style and font=30 on the node the result is 30.
            foreach (var (key, value) in node.Values)
                if (key == "style")
                    SetStyle(made, node.Place, value);
            foreach (var (key, value) in node.Values)
                if (key is not ("style" or "slot" or "scene"))
                    Set(made, node.Place, key, value);
            // Children come last because they read their parent's final state: its layer, its
            // panel depth, and its widget for "pin" and "inside".
            foreach (var child in node.Children)
                if (child.Kind[0] != '+')
                    Make(child, made);
            return made;
        }

        void AddComponent(SceneObject owner, LayoutNode node)
        {
            if (ComponentTypes.Find(node.Kind[1..]) is not { IsAbstract: false } type)
            {
                Complain(node.Place, $"there is no component '{node.Kind[1..]}'");
                return;
            }
            // A widget of exactly this type that is already there is changed instead of doubled,
            // but only if the line has values. Without values, or for a component that isn't a
            // widget, a further one is added.
            var component =
                owner.Get(type) is { } present && present.GetType() == type && node.Values.Count > 0 && type.IsAssignableTo(typeof(Widget))
                    ? present
                    : owner.Add(type);
            // In "+Timer name=x", a word in the position of a node's name is a flag of the component.
            if (node.Name.Length > 0)
                node.Values.Insert(0, (node.Name, "true"));
            // Goes straight to the fields of this component, so short keys such as "at" or "size"
            // have no special meaning here. Only the event keys do, through SetField.
            foreach (var (key, value) in node.Values)
                if (!SetField(owner, component, node.Place, key, value))
                    Complain(node.Place, $"{type.Name} has no field '{key}'");
        }

        void SetStyle(SceneObject made, LayoutPlace place, string names)
        {
            // Styles are applied in the order they are listed, so a later one overrides an earlier
            // one.
            foreach (var name in names.Split(','))
            {
                if (!Styles.TryGetValue(name, out var style))
                {
                    Complain(place, $"there is no style '{name}'");
                    continue;
                }
                foreach (var (key, value) in style)
                    Set(made, place, key, value);
            }
        }

        /// <summary>
        /// The result is never empty: even an empty text gives one part, which fails to parse. The
        /// FormatException is caught in Set or SetField and reported with the place.
        /// </summary>
        static float[] Numbers(string text) => [.. text.Split(',').Select(part => float.Parse(part, CultureInfo.InvariantCulture))];

        /// <summary>
        /// One number fills all three axes and two leave z at 0: "2" gives (2, 2, 2) and "3,4"
        /// gives (3, 4, 0). Numbers after the third are ignored.
        /// </summary>
        static Vector3 Vector(string text) =>
            Numbers(text) switch
            {
                [var all] => new Vector3(all),
                [var x, var y] => new Vector3(x, y, 0),
                [var x, var y, var z, ..] => new Vector3(x, y, z),
                _ => default,
            };

        void Set(SceneObject made, LayoutPlace place, string key, string value)
        {
            try
            {
                // Short keys come first, so they hide a component field of the same name. Such a
                // field can still be reached as "Component.field".
                if (!SetShort(made, place, key, value) && !SetAny(made, place, key, value))
                    Complain(place, $"{made.Name}: there is nothing named '{key}' to set");
            }
            catch (Exception error) when (error is FormatException or OverflowException or ArgumentException)
            {
                Complain(place, $"{made.Name}: {key}={value}: {error.Message}");
            }
        }

        /// <summary>Sets one of the short keys that every kind of node has; returns false for any other key.</summary>
        bool SetShort(SceneObject made, LayoutPlace place, string key, string value)
        {
            // If a key needs a component that the node lacks, its case doesn't match and false is
            // returned, so SetAny then looks for a field of that name.
            switch (key)
            {
                case "off":
                    if (value == "true")
                        made.SetActive(false);
                    return true;
                case "tag":
                    made.Tag = value;
                    return true;
                case "layer":
                    // A number is used as it is, anything else is looked up as a layer name. A
                    // negative result of that lookup becomes layer 0.
                    made.Layer = int.TryParse(value, out var number) ? number : Math.Max(0, Layers.Find(value));
                    return true;
                case "at":
                    made.Transform.LocalPosition = Vector(value);
                    return true;
                case "scale":
                    made.Transform.LocalScale = Vector(value);
                    return true;
                case "rot":
                    // A single number turns the node around y only: rot=90 gives (0, 90, 0), where
                    // Vector would give (90, 90, 90).
                    made.Transform.LocalEuler = Numbers(value) is [var yaw] ? new Vector3(0, yaw, 0) : Vector(value);
                    return true;
                case "size" when made.Get<Widget>() is { } widget:
                    // The first number is the width and the last the height, so size=50 gives 50
                    // by 50. Fractions are cut off.
                    var size = Numbers(value);
                    (widget.Width, widget.Height) = ((int)size[0], (int)size[^1]);
                    return true;
                case "touch" when made.Get<TouchArea>() is { } area:
                    area.FitsWidget = false;
                    area.Size = Vector(value);
                    return true;
                case "alpha" when made.Get<Panel>() is { } panel:
                    panel.Alpha = Numbers(value)[0];
                    return true;
                // Only a value that starts with a letter names a ScreenLayer. A number such as
                // depth=5 doesn't match this case and is left to SetAny.
                case "depth" when char.IsLetter(value[0]) && made.Get<Panel>() is { } panel:
                    panel.Front = Enum.Parse<ScreenLayer>(value);
                    return true;
                case "clip" when made.Get<Panel>() is { } panel:
                    // Two numbers are taken as the last two components with zeros before them:
                    // clip=200,100 gives (0, 0, 200, 100).
                    var area4 = Numbers(value);
                    panel.Clips = true;
                    panel.ClipArea =
                        area4.Length == 2 ? new Vector4(0, 0, area4[0], area4[1]) : new Vector4(area4[0], area4[1], area4[2], area4[3]);
                    return true;
                case "font" when made.Get<Label>() is { } label:
                    label.FontSize = int.Parse(value, CultureInfo.InvariantCulture);
                    return true;
                case "sprite" when made.Get<Sprite>() is { } sprite:
                    SetSprite(sprite, place, value);
                    return true;
                // Keeps the node at a side of the screen (anchor) or of its parent widget (pin).
                case "anchor":
                case "pin":
                    // The value is a side, optionally followed by an x and a y offset. With any
                    // other number of parts than three the offset is left as it is.
                    var parts = value.Split(',');
                    var anchor = made.GetOrAdd<Anchor>();
                    if (key == "pin")
                        anchor.Container = made.Transform.Parent?.Owner.Get<Widget>();
                    anchor.Side = Enum.Parse<Pivot>(parts[0], ignoreCase: true);
                    if (parts.Length == 3)
                        anchor.Offset = new Vector2(Numbers(parts[1])[0], Numbers(parts[2])[0]);
                    return true;
                case "stretch":
                    var stretch = made.GetOrAdd<Stretch>();
                    // A bare "stretch" arrives as "true", which isn't a number and must not reach
                    // Numbers; the margins then stay unchanged.
                    if (value != "true" && Numbers(value) is [var left, var top, var right, var bottom])
                        stretch.Margins = new Vector4(left, top, right, bottom);
                    return true;
                // Stretches the node over its parent widget, minus the margins.
                case "inside" when made.Transform.Parent?.Owner.Get<Widget>() is { } holder:
                    var within = made.GetOrAdd<Stretch>();
                    within.Container = holder;
                    if (Numbers(value) is [var l, var t, var r, var b])
                        within.Margins = new Vector4(l, t, r, b);
                    return true;
                case "tap":
                    return Bind(made, place, value, made.Get<Button>()?.Tapped);
                case "change":
                    // If the node has several of these components, the first one in this order
                    // gets the binding.
                    return Bind(
                        made,
                        place,
                        value,
                        made.Get<Toggle>()?.Changed
                            ?? made.Get<Slider>()?.Changed
                            ?? made.Get<DropDown>()?.Changed
                            ?? made.Get<TextInput>()?.Changed
                    );
                case "submit":
                    return Bind(made, place, value, made.Get<TextInput>()?.Submitted);
                case "end":
                    return Bind(made, place, value, made.Get<Tween>()?.Ended);
                default:
                    return false;
            }
        }

        /// <summary>
        /// Accepts "atlas/sprite", or only "sprite" to keep the atlas that is already set. "atlas/"
        /// sets the atlas and leaves the sprite name empty.
        /// </summary>
        void SetSprite(Sprite sprite, LayoutPlace place, string value)
        {
            var slash = value.IndexOf('/');
            if (slash >= 0)
            {
                sprite.Atlas = FindAtlas(value[..slash]);
                if (sprite.Atlas == null)
                    Complain(place, $"there is no atlas '{value[..slash]}'");
            }
            // Without a slash the index is -1, so this takes the whole value.
            sprite.SpriteName = value[(slash + 1)..];
            if (sprite.Atlas != null && sprite.SpriteName.Length > 0)
            {
                if (sprite.Atlas.Get(sprite.SpriteName) is not { } found)
                    Complain(place, $"the atlas {sprite.Atlas.Name} has no sprite '{sprite.SpriteName}'");
                else if (found.Left + found.Top + found.Right + found.Bottom > 0)
                    sprite.Mode = SpriteMode.Sliced;
            }
        }

        bool Bind(SceneObject made, LayoutPlace place, string value, Bindings? bindings)
        {
            // Tells the caller that the node has no such event; nothing is queued then.
            if (bindings is null)
                return false;
            // Several operations are separated by ';' and queued in that order, so an argument
            // can't contain a ';'.
            foreach (var text in value.Split(';', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries))
                _bindings.Add((made, place, text, bindings));
            return true;
        }

        bool SetAny(SceneObject made, LayoutPlace place, string key, string value)
        {
            var dot = key.IndexOf('.');
            // A key with a dot names its component, as in "Label.FontSize", and isn't tried on the
            // others if that fails.
            if (dot > 0)
                return ComponentTypes.Find(key[..dot]) is { } type
                    && made.Get(type) is { } owner
                    && SetField(made, owner, place, key[(dot + 1)..], value);
            // The first component with a matching field gets the value and the rest are left
            // alone. Transform is passed over, so a plain key never changes one of its fields.
            foreach (var component in made.Parts)
                if (component is not Engine.Transform && SetField(made, component, place, key, value))
                    return true;
            return false;
        }

        /// <summary>
        /// Returns false only if the component has no such member. A value that can't be converted
        /// is reported here and still returns true, so that the caller neither tries another
        /// component nor complains a second time.
        /// </summary>
        bool SetField(SceneObject made, Component component, LayoutPlace place, string key, string value)
        {
            // Events aren't fields. This lets a "+" line bind them too, and it can't loop because
            // SetShort doesn't call SetAny.
            if (key is "tap" or "change" or "submit" or "end")
                return SetShort(made, place, key, value);
            var fields = Fields.Of(component.GetType());
            // An exact name wins. Otherwise case and leading underscores are ignored, so "speed"
            // also finds "_Speed".
            if (!fields.TryGetValue(key, out var member))
                member = fields
                    .FirstOrDefault(field => string.Equals(field.Key.TrimStart('_'), key, StringComparison.OrdinalIgnoreCase))
                    .Value;
            var property = component.GetType().GetProperty(key, BindingFlags.Instance | BindingFlags.Public | BindingFlags.IgnoreCase);
            // Prefer a property to the private field behind it: its setter also updates the values that depend on it.
            if (property is { CanWrite: true } && (member is null || member is FieldInfo { IsPublic: false }))
                member = property;
            if (member is null)
                return false;
            try
            {
                // The setter may run now or much later: for node references, component references
                // and lists it is called from Settle.
                Assign(made, place, value, Fields.TypeOf(member), converted => Fields.Set(component, member, converted));
            }
            catch (Exception error) when (error is FormatException or OverflowException or ArgumentException or InvalidCastException)
            {
                Complain(place, $"{made.Name}: {key}={value}: {error.Message}");
            }
            return true;
        }

        /// <summary>
        /// Delivers the value through set instead of returning it, because a reference isn't known
        /// until the tree is complete. It calls itself for the elements of arrays and lists.
        /// </summary>
        void Assign(SceneObject from, LayoutPlace place, string value, Type type, Action<object?> set)
        {
            if (type == typeof(SceneObject) || type.IsAssignableTo(typeof(Component)))
            {
                // A '|' marks a resource reference for a SceneObject, which can be loaded at once.
                // Anything else is a path within this layout and has to wait.
                if (value.Contains('|') && type == typeof(SceneObject))
                    set(Resources.LoadReference(value, type));
                else
                    _references.Add((from, place, value, type, set));
                return;
            }
            if (type.IsArray || type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>))
            {
                var element = type.IsArray ? type.GetElementType()! : type.GetGenericArguments()[0];
                // Structs such as vectors contain commas themselves, so they are separated by ';':
                // "1,2;3,4" is two Vector2 values. Other elements use ',' unless a ';' occurs:
                // "a,b;c" gives the strings "a,b" and "c".
                var parts = value.Split(
                    element.IsValueType && !element.IsPrimitive && !element.IsEnum || value.Contains(';') ? ';' : ',',
                    StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries
                );
                var array = Array.CreateInstance(element, parts.Length);
                for (var i = 0; i < parts.Length; i++)
                {
                    // A for loop has one variable for all its rounds. A queued setter that
                    // captured i would see its final value, which is past the end of the array.
                    var index = i;
                    Assign(from, place, parts[i], element, converted => array.SetValue(converted, index));
                }
                // The array is handed over right away. Elements that are references are written
                // into this same array during Settle.
                if (type.IsArray)
                {
                    set(array);
                    return;
                }
                var list = (IList)Activator.CreateInstance(type)!;
                // A list copies its items, so it must be filled after the references among them
                // are resolved. This entry is queued behind theirs and Settle keeps the order;
                // typeof(void) marks it as an action without a path. Items that weren't found stay
                // null.
                _references.Add(
                    (
                        from,
                        place,
                        "",
                        typeof(void),
                        _ =>
                        {
                            foreach (var item in array)
                                list.Add(item);
                            set(list);
                        }
                    )
                );
                return;
            }
            set(Convert(value, type, place));
        }

        object? Convert(string value, Type type, LayoutPlace place)
        {
            type = Nullable.GetUnderlyingType(type) ?? type;
            if (type == typeof(string))
                return value.StartsWith("@@", StringComparison.Ordinal) ? value[1..]
                    : value.StartsWith('@') ? TextLookup(value[1..])
                    : value;
            if (type == typeof(bool))
                return value is "true" or "1" || (value is "false" or "0" ? false : throw new FormatException("true or false is expected"));
            if (type.IsEnum)
                return Enum.Parse(type, value, ignoreCase: true);
            if (type == typeof(Vector2))
                return Numbers(value) switch
                {
                    [var x, var y] => new Vector2(x, y),
                    var n => new Vector2(n[0]),
                };
            if (type == typeof(Vector3))
                return Vector(value);
            if (type == typeof(Vector4))
                return Numbers(value) is [var x, var y, var z, var w]
                    ? new Vector4(x, y, z, w)
                    : throw new FormatException("four numbers are expected");
            if (type == typeof(Color))
                return Color.TryParse(value, out var color) ? color : throw new FormatException("rrggbb or rrggbbaa is expected");
            // Keys are separated by spaces or ';', and the numbers of a key by ':' or ','. The
            // first two are needed and the others default to 0: "0:0;1:5:2" gives (0, 0, 0, 0) and
            // (1, 5, 2, 0).
            if (type == typeof(Curve))
                return new Curve([
                    .. value
                        .Split(' ', ';')
                        .Select(key => Numbers(key.Replace(':', ',')))
                        .Select(n => new Curve.KeyPoint(n[0], n[1], n.ElementAtOrDefault(2), n.ElementAtOrDefault(3))),
                ]);
            // Must come before the general asset case, because a plain atlas name is searched for
            // in the places FindAtlas knows.
            if (type == typeof(Atlas))
                return FindAtlas(value);
            if (type.IsAssignableTo(typeof(EngineObject)))
            {
                var asset = Resources.LoadReference(value, type);
                // A missing asset is reported, and the null is still assigned to the field.
                if (asset is null)
                    Complain(place, $"there is no {type.Name} '{value}'");
                return asset;
            }
            return System.Convert.ChangeType(value, type, CultureInfo.InvariantCulture);
        }

        /// <summary>
        /// Call it once, after the whole tree is made. The lists aren't emptied, so a second call
        /// would add every binding again.
        /// </summary>
        public void Settle(SceneObject root)
        {
            foreach (var (from, place, path, type, set) in _references)
            {
                if (type == typeof(void))
                {
                    set(null);
                    continue;
                }
                // If the node is missing, the setter isn't called and the field keeps the value it
                // had.
                if (Find(root, from, path) is not { } found)
                {
                    Complain(place, $"{from.Name}: there is no node '{path}'");
                    continue;
                }
                // A field of type SceneObject takes the node itself, any other the component of
                // that type on the node.
                object? value = type == typeof(SceneObject) ? found : found.Get(type);
                if (value is null)
                    Complain(place, $"{from.Name}: '{path}' has no {type.Name}");
                else
                    set(value);
            }
            foreach (var (from, place, text, bindings) in _bindings)
                SettleBinding(root, from, place, text, bindings);
        }

        /// <summary>Searches below the node itself, then from the file's root, then for the first node of that name anywhere in the
        /// file.</summary>
        static SceneObject? Find(SceneObject root, SceneObject from, string path) =>
            path is "." or "this"
                ? from
                : from.Find(path) ?? Deep(from, path) ?? root.Find(path) ?? (path == root.Name ? root : Deep(root, path));

        /// <summary>Finds a path whose first name may be at any depth below the top.</summary>
        static SceneObject? Deep(SceneObject top, string path)
        {
            var slash = path.IndexOf('/');
            // Only the first match is followed. For "panel/title", a first "panel" without a
            // "title" gives null even if another "panel" further on has one.
            var first = top.Transform.FindDeep(slash < 0 ? path : path[..slash])?.Owner;
            return slash < 0 || first is null ? first : first.Find(path.AsSpan(slash + 1));
        }

        /// <summary>Resolves a binding written as "Component.Operation", "Component.Operation(argument)" or
        /// "path:Component.Operation(argument)".</summary>
        void SettleBinding(SceneObject root, SceneObject from, LayoutPlace place, string text, Bindings bindings)
        {
            // A colon separates a path only if no '(' comes before it: "menu:Panel.Show(1)" has
            // the path "menu", while the colon in "Panel.Show(a:b)" belongs to the argument.
            var (path, call) =
                text.IndexOf(':') is > 0 and var colon && !text[..colon].Contains('(') ? (text[..colon], text[(colon + 1)..]) : ("", text);
            var open = call.IndexOf('(');
            var (name, argument) = open < 0 ? (call, null) : (call[..open], call[(open + 1)..].TrimEnd(')'));
            var dot = name.IndexOf('.');
            if (dot < 0 || ComponentTypes.Find(name[..dot]) is not { } type)
            {
                Complain(place, $"{from.Name}: '{text}' names no component");
                return;
            }
            var start = path.Length > 0 ? Find(root, from, path) : from;
            Component? target = null;
            // With a path only the named node is examined. Without one the search climbs from the
            // node through its parents, so the nearest component wins.
            for (var t = start?.Transform; t is not null && target is null; t = path.Length > 0 ? null : t.Parent)
                target = t.Owner.Get(type);
            // Last resort without a path: the first such component anywhere in the tree.
            target ??= path.Length > 0 ? null : FindBelow(root, type);
            if (target is null)
            {
                Complain(place, $"{from.Name}: there is no {type.Name} for '{text}'");
                return;
            }
            // Checked while building, so a misspelled operation is reported with its place in the
            // layout and no binding is added.
            if (!Calling.IsRegistered(type, name[(dot + 1)..]))
            {
                Complain(place, $"{from.Name}: {type.Name} has no callable operation '{name[(dot + 1)..]}'");
                return;
            }
            // Empty parentheses count as no argument, the same as leaving them out.
            var value = argument is null or "" ? null : Argument(root, from, argument);
            // Only names of enumeration values are accepted: a number wouldn't tell the reader of the layout what it opens.
            if (value is not null && Calling.EnumerationOf(type, name[(dot + 1)..]) is { } names)
            {
                // Tests the text itself and not the converted value, so "2" is refused even if an
                // enumeration value has that number. Case matters as well.
                if (!Enum.IsDefined(names, argument!))
                {
                    Complain(
                        place,
                        $"{from.Name}: the argument of '{text}' must be one of these: {string.Join(", ", Enum.GetNames(names))}"
                    );
                    return;
                }
                value = Enum.Parse(names, argument!);
            }
            bindings.Add(new Binding(target, name[(dot + 1)..], value));
        }

        /// <summary>
        /// Checks the item before its children and finishes one branch before the next, so the
        /// first match in layout order is returned.
        /// </summary>
        static Component? FindBelow(SceneObject item, Type type)
        {
            if (item.Get(type) is { } own)
                return own;
            foreach (var child in item.Transform.Children)
                if (FindBelow(child.Owner, type) is { } found)
                    return found;
            return null;
        }

        /// <summary>
        /// The first type that fits wins, from narrow to wide: "5" is an int, "5000000000" a long
        /// and "1.5" a float. A text that matches nothing is passed on as a string without a
        /// complaint.
        /// </summary>
        static object? Argument(SceneObject root, SceneObject from, string text)
        {
            if (int.TryParse(text, CultureInfo.InvariantCulture, out var whole))
                return whole;
            if (long.TryParse(text, CultureInfo.InvariantCulture, out var wide))
                return wide;
            if (float.TryParse(text, CultureInfo.InvariantCulture, out var number))
                return number;
            if (text is "true" or "false")
                return text == "true";
            // A leading quote forces a string: '5' gives the text "5", and a quoted name isn't
            // taken for a node.
            if (text.StartsWith('\''))
                return text.Trim('\'');
            // On a node with a Toggle, "this" passes the Toggle; otherwise it passes the node.
            if (text == "this")
                return (object?)from.Get<Toggle>() ?? from;
            var found = Find(root, from, text);
            return found is not null ? found : text;
        }
    }

    /// <summary>
    /// Looks in "ingameui" first and under "Atlas/" only if that gives null, so an atlas in the
    /// first place hides one of the same name in the second. Null if neither has it.
    /// </summary>
    public static Atlas? FindAtlas(string name) => Resources.Load<Atlas>("ingameui", name) ?? Resources.Load<Atlas>("Atlas/" + name);
}
