/*
 * Keeps a node's local position, rotation and scale and derives its world matrix and world
 * rotation from the chain of parents. A local change goes through Touch, which marks the node and
 * its subtree as dirty; nothing is computed until a world value is read, when Settle brings the
 * ancestors and then the node up to date. World setters convert into the parent's space and then
 * use the local setters. SetParent and Detach also maintain the list that holds the node: the
 * parent's children, or the scene's roots if it has no parent.
 */
using System.Numerics;

namespace Vandor.Engine;

/// <summary>Position, rotation and scale of a scene object: x right, y up, z forward, in metres and degrees. World values are computed when
/// they are read.</summary>
public sealed class Transform : Component
{
    [Field]
    Vector3 _position;

    [Field]
    Quaternion _rotation = Quaternion.Identity;

    [Field]
    Vector3 _scale = Vector3.One;
    readonly List<Transform> _children = [];
    Transform? _parent;
    /// <summary>
    /// Cached results of Settle, valid only while _dirty is false, so read them after calling it.
    /// </summary>
    Matrix4x4 _world;
    Quaternion _worldRotation;
    /// <summary>
    /// Rule for the whole tree: below a dirty node every node is dirty too. Touch and MarkDirty
    /// rely on it to stop early.
    /// </summary>
    bool _dirty = true;

    /// <summary>Set by every change of the position, rotation or scale in the world, including changes of ancestors. Stays set until other
    /// code clears it.</summary>
    public bool Changed { get; set; } = true;

    public Transform? Parent
    {
        get => _parent;
        set => SetParent(value, keepWorld: true);
    }
    public Transform Root
    {
        get
        {
            var t = this;
            while (t._parent is { } parent)
                t = parent;
            return t;
        }
    }
    public int ChildCount => _children.Count;

    public Transform GetChild(int index) => _children[index];

    public IReadOnlyList<Transform> Children => _children;

    /// <summary>
    /// Assigning an equal value does nothing: the caches stay valid and Changed isn't set.
    /// </summary>
    public Vector3 LocalPosition
    {
        get => _position;
        set
        {
            if (_position != value)
            {
                _position = value;
                Touch();
            }
        }
    }
    public Quaternion LocalRotation
    {
        get => _rotation;
        set
        {
            if (_rotation != value)
            {
                _rotation = value;
                Touch();
            }
        }
    }
    public Vector3 LocalScale
    {
        get => _scale;
        set
        {
            if (_scale != value)
            {
                _scale = value;
                Touch();
            }
        }
    }

    /// <summary>Rotation as pitch (x), yaw (y) and roll (z). Read values are between 0 and 360.</summary>
    public Vector3 LocalEuler
    {
        get => Maths.ToEuler(_rotation);
        set => LocalRotation = Maths.Euler(value);
    }

    /// <summary>
    /// The setter goes through the inverse of the parent's matrix. With a parent at x = 10 and
    /// scale 2, a world x of 14 is stored as a local 2.
    /// </summary>
    public Vector3 Position
    {
        get
        {
            Settle();
            return _world.Translation;
        }
        set => LocalPosition = _parent is null ? value : _parent.WorldToLocal(value);
    }

    public Quaternion Rotation
    {
        get
        {
            Settle();
            return _worldRotation;
        }
        // World rotation is parent * local, so the inverse of the parent goes on the left.
        // Normalizing keeps rounding errors from adding up.
        set => LocalRotation = _parent is null ? value : Quaternion.Normalize(Quaternion.Inverse(_parent.Rotation) * value);
    }

    public Vector3 Euler
    {
        get => Maths.ToEuler(Rotation);
        set => Rotation = Maths.Euler(value);
    }

    /// <summary>The scale in the world, including all ancestors'. It can't be set.</summary>
    public Vector3 Scale
    {
        get
        {
            // Multiplies axis by axis up the chain at each read; rotations between the levels are
            // not considered.
            var scale = _scale;
            for (var t = _parent; t is not null; t = t._parent)
                scale *= t._scale;
            return scale;
        }
    }

    public Matrix4x4 World
    {
        get
        {
            Settle();
            return _world;
        }
    }
    public Vector3 Forward
    {
        get => Vector3.Transform(Vector3.UnitZ, Rotation);
        set => Rotation = Maths.LookRotation(value, Vector3.UnitY);
    }
    public Vector3 Right => Vector3.Transform(Vector3.UnitX, Rotation);
    public Vector3 Up => Vector3.Transform(Vector3.UnitY, Rotation);

    public Vector3 LocalToWorld(Vector3 point) => Vector3.Transform(point, World);

    /// <summary>
    /// A scale of 0 on the way up makes the matrix impossible to invert; then only the position is
    /// subtracted.
    /// </summary>
    public Vector3 WorldToLocal(Vector3 point) =>
        Matrix4x4.Invert(World, out var inverse) ? Vector3.Transform(point, inverse) : point - Position;

    public Vector3 DirectionToWorld(Vector3 direction) => Vector3.Transform(direction, Rotation);

    public void LookAt(Vector3 point) => Rotation = Maths.LookRotation(point - Position, Vector3.UnitY);

    /// <summary>Rotates by angles around the object's own axes.</summary>
    public void Turn(Vector3 euler) => LocalRotation = Quaternion.Normalize(_rotation * Maths.Euler(euler));

    public void SetParent(Transform? parent, bool keepWorld)
    {
        if (ReferenceEquals(parent, _parent))
            return;
        // Refuses, without an error, to put a node below itself or one of its descendants, since
        // that would close a loop and walks up the parents would never end.
        for (var t = parent; t is not null; t = t._parent)
            if (ReferenceEquals(t, this))
                return;
        // Must be read before the links change, as they depend on the old parents. Reading them
        // also leaves this node settled, so that Touch below doesn't return early but reaches the
        // subtree.
        var (position, rotation, scale) = (Position, Rotation, Scale);
        var wasActive = Owner.ActiveInHierarchy;
        // A node without a new parent stays in its scene as a root; otherwise it joins the scene
        // of the parent.
        var scene = parent is null ? Owner.Scene : parent.Owner.Scene;
        if (_parent is null)
            Owner.Scene?.Roots.Remove(this);
        else
            _parent._children.Remove(this);
        _parent = parent;
        if (parent is null)
            scene?.Roots.Add(this);
        else
            parent._children.Add(this);
        Owner.SetScene(scene);
        if (keepWorld)
        {
            // Writes the fields directly, because Touch follows in any case.
            _position = parent is null ? position : parent.WorldToLocal(position);
            _rotation = parent is null ? rotation : Quaternion.Normalize(Quaternion.Inverse(parent.Rotation) * rotation);
            var outer = parent is null ? Vector3.One : parent.Scale;
            // A world scale of 3 below a parent of scale 2 becomes 1.5. Where the parent's scale
            // is 0, the result is 0 instead of a division by zero.
            _scale = new Vector3(Over(scale.X, outer.X), Over(scale.Y, outer.Y), Over(scale.Z, outer.Z));
        }
        // Needed even if the local values are the same, since they now count from another parent.
        Touch();
        Lifecycle.ParentChanged(Owner, wasActive);
        UI.UISystem.HierarchyChanged();

        static float Over(float a, float b) => b == 0 ? 0 : a / b;
    }

    /// <summary>Index among the siblings; lists arrange their rows by it.</summary>
    public int SiblingIndex
    {
        get => Siblings?.IndexOf(this) ?? 0;
        set
        {
            if (Siblings is not { } siblings || !siblings.Remove(this))
                return;
            // The node is already out of the list, so the count is one lower: with three siblings,
            // a value of 5 is clamped to 2, the last place.
            siblings.Insert(Math.Clamp(value, 0, siblings.Count), this);
            UI.UISystem.HierarchyChanged();
        }
    }

    /// <summary>
    /// Null for the root of a template, which has neither a parent nor a scene.
    /// </summary>
    List<Transform>? Siblings => _parent?._children ?? Owner.Scene?.Roots;

    /// <summary>The descendant at a path of names such as "frame/title", inactive ones included.</summary>
    public Transform? Find(ReadOnlySpan<char> path)
    {
        // Takes one name per round. ".." goes up to the parent, and an empty name stays where it
        // is, so an empty path returns this transform and "a//b" equals "a/b".
        var t = this;
        while (true)
        {
            var slash = path.IndexOf('/');
            var name = slash < 0 ? path : path[..slash];
            if (name.SequenceEqual(".."))
                t = t._parent;
            else if (name.Length > 0)
                t = t.Child(name);
            if (t is null || slash < 0)
                return t;
            path = path[(slash + 1)..];
        }
    }

    Transform? Child(ReadOnlySpan<char> name)
    {
        foreach (var child in _children)
            if (!child.Owner.Leaving && name.SequenceEqual(child.Owner.Name))
                return child;
        return null;
    }

    /// <summary>The first transform with this name: this one, then its descendants, depth first.</summary>
    public Transform? FindDeep(string name, bool contains = false)
    {
        // A leaving node isn't returned itself, but its children are still searched.
        if (!Owner.Leaving && (contains ? Owner.Name.Contains(name, StringComparison.Ordinal) : Owner.Name == name))
            return this;
        foreach (var child in _children)
            if (child.FindDeep(name, contains) is { } found)
                return found;
        return null;
    }

    /// <summary>
    /// A transform also counts as below itself.
    /// </summary>
    public bool IsBelow(Transform other)
    {
        for (var t = this; t is not null; t = t._parent)
            if (ReferenceEquals(t, other))
                return true;
        return false;
    }

    internal void Detach()
    {
        if (_parent is null)
            Owner.Scene?.Roots.Remove(this);
        else
            _parent._children.Remove(this);
        _parent = null;
    }

    /// <summary>Separates the nodes of a destroyed tree, so that a reference to one of them doesn't keep all in memory. Their world
    /// positions can still be read.</summary>
    internal void Scatter()
    {
        // Settles while the parent link still exists. The children follow before this node lets go
        // of them, as their own Settle needs it.
        Settle();
        foreach (var child in _children)
            child.Scatter();
        _children.Clear();
        _parent = null;
    }

    void Touch()
    {
        Changed = true;
        if (_dirty)
            return;
        MarkDirty();
    }

    void MarkDirty()
    {
        _dirty = true;
        Changed = true;
        foreach (var child in _children)
            if (!child._dirty)
                child.MarkDirty();
    }

    void Settle()
    {
        if (!_dirty)
            return;
        var local = Matrix4x4.CreateScale(_scale) * Matrix4x4.CreateFromQuaternion(_rotation);
        local.Translation = _position;
        if (_parent is null)
        {
            _world = local;
            _worldRotation = _rotation;
        }
        else
        {
            // The recursion ends at the first clean ancestor or at the root.
            _parent.Settle();
            // The orders differ on purpose: matrices here act on row vectors, so the local one
            // comes first, while a quaternion product applies its right side first.
            _world = local * _parent._world;
            _worldRotation = _parent._worldRotation * _rotation;
        }
        _dirty = false;
    }
}
