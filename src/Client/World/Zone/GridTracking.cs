namespace Vandor.Client;

/// <summary>Record of a tree trunk that is solid only while my hero is near.</summary>
public sealed class GridValue
{
    public string id;
    public Vector3 position;
    public float radius;
    public SceneObject go;
}

/// <summary>Component that gives colliders to the tree trunks near my hero. Thousands of trunks share a few dozen colliders.</summary>
public sealed class GridTracking : Component
{
    /// <summary>Grid that finds the objects near a point without checking all of them.</summary>
    public sealed class Grid(int max, int cellSize)
    {
        const float coordOffset = 5000;

        readonly int width = max / cellSize;
        readonly float convFactor = 1f / cellSize;
        readonly Dictionary<int, Dictionary<string, GridValue>> cells = [];
        readonly Dictionary<string, int> cellsIndex = [];

        public int Count => cellsIndex.Count;

        int CellOf(float x, float z) => (int)((x + coordOffset) * convFactor) + width * (int)((z + coordOffset) * convFactor);

        public void Set(GridValue value)
        {
            var cell = CellOf(value.position.X, value.position.Z);
            if (cellsIndex.TryGetValue(value.id, out var old) && old != cell && cells[old].Remove(value.id) && cells[old].Count == 0)
                cells.Remove(old);
            cellsIndex[value.id] = cell;
            if (!cells.TryGetValue(cell, out var there))
                cells[cell] = there = [];
            there[value.id] = value;
        }

        /// <summary>Fills the given list with the objects in the point's cell and in the eight cells around it.</summary>
        public void Neighbors(float x, float z, List<GridValue> found)
        {
            found.Clear();
            for (var i = -1; i <= 1; i++)
            for (var k = -1; k <= 1; k++)
                if (cells.TryGetValue(CellOf(x + i * cellSize, z + k * cellSize), out var there))
                    found.AddRange(there.Values);
        }
    }

    const int Pool = 200,
        AtOnce = 11,
        BackAtOnce = 21;

    /// <summary>All trunks of the level, with four numbers each: x, y, z and radius.</summary>
    public float[] Trees = [];

    readonly Grid grid = new(5000, 20);
    readonly HashSet<GridValue> objectIndex = [];
    readonly Stack<SceneObject> objectPool = new(Pool);
    readonly List<GridValue> _near = [],
        _left = [];
    bool _removes;

    protected override void OnStarted()
    {
        CreateGrid();
        if (grid.Count == 0)
            return;
        CreatePool();
        Repeat(UpdateGrid, 0.005f, 1);
    }

    void CreateGrid()
    {
        for (var i = 0; i + 3 < Trees.Length; i += 4)
            grid.Set(
                new()
                {
                    id = "tree_" + i / 4,
                    position = new(Trees[i], Trees[i + 1], Trees[i + 2]),
                    radius = Trees[i + 3],
                }
            );
    }

    void CreatePool()
    {
        var root = new SceneObject("trees", Transform);
        for (var i = 0; i < Math.Min(Pool, grid.Count); i++)
        {
            var trunk = new SceneObject("Tree", root.Transform) { Tag = GTags.Harvestable, Layer = GLayers.Trunk };
            trunk.SetActive(false);
            trunk.Add<CapsuleCollider>().Height = 10;
            objectPool.Push(trunk);
        }
    }

    void UpdateGrid()
    {
        var player = GetCurrentPlayer();
        if (player == null)
            return;
        grid.Neighbors(player.Pos.X, player.Pos.Z, _near);
        if (_near.Count == 0)
            return;
        var added = 0;
        foreach (var value in _near)
            if (AddCollider(value) && ++added == AtOnce)
                break;
        _removes = !_removes;
        if (!_removes)
            RemoveOld();
    }

    void RemoveOld()
    {
        _left.Clear();
        foreach (var value in objectIndex)
            if (_left.Count < BackAtOnce && !_near.Contains(value))
                _left.Add(value);
        foreach (var value in _left)
            RemoveCollider(value);
    }

    /// <summary>Returns false if the trunk already has a collider, or if none is free.</summary>
    bool AddCollider(GridValue value)
    {
        if (objectIndex.Contains(value) || !objectPool.TryPop(out var trunk))
            return false;
        trunk.Transform.Position = value.position;
        trunk.Get<CapsuleCollider>().Radius = value.radius;
        trunk.SetActive(true);
        value.go = trunk;
        return objectIndex.Add(value);
    }

    void RemoveCollider(GridValue value)
    {
        value.go.SetActive(false);
        objectPool.Push(value.go);
        value.go = null;
        objectIndex.Remove(value);
    }
}
