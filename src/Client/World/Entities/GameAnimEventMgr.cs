using System.Globalization;
using System.Xml;

namespace Vandor.Client;

public enum MecanimEventParamTypes { None, Int32, Float, String, Boolean }

/// <summary>A moment of an animation at which something happens: a step, a sound, a flash.</summary>
public sealed record MecanimEvent(string functionName, float normalizedTime, MecanimEventParamTypes paramType, string stringParam, int intParam, float floatParam, bool boolParam);

/// <summary>Knows for each kind of model what happens when in its states, and which of it an animator has just passed.</summary>
public static class GameAnimEventMgr
{
    const string Path = "DataTable/AllMecanimEventList";
    const float ToTheEnd = 1.00001f;

    static Dictionary<(string Type, string Name), Dictionary<int, List<MecanimEvent>>> ExcelDatas;
    static void ResetStatics() => ExcelDatas = null;

    public static bool IsLoadExcelTableData() => ExcelDatas is { Count: > 0 };

    public static bool LoadExcelTableData(string filePath = Path)
    {
        if (IsLoadExcelTableData()) return true;
        ExcelDatas ??= [];
        if (Resources.Load<string>(filePath) is not { } text)
        {
            GLog.LogError($"[X] AnimEventMgr :: LoadExcelTableData - Load is Failed [{filePath}]");
            return false;
        }
        using var reader = XmlReader.Create(new StringReader(text.Trim()), new XmlReaderSettings { DtdProcessing = DtdProcessing.Prohibit });
        while (reader.Read())
            if (reader.NodeType == XmlNodeType.Element && reader.Name == "data") Add(reader);
        return true;
    }

    // A row that can't be read costs only itself.
    static void Add(XmlReader row)
    {
        string Get(string name) => row.GetAttribute(name) ?? "";
        var (type, value) = (GameTypeConverter.GetMecanimEventParamTypesByString(Get("ParameterType")), Get("Parameter"));
        var (whole, part, yes) = (0, 0f, false);
        var good = int.TryParse(Get("StateFullPathHash"), NumberStyles.Integer, CultureInfo.InvariantCulture, out var state) & float.TryParse(Get("NormalizedTime"), NumberStyles.Float, CultureInfo.InvariantCulture, out var time)
            && type switch
            {
                MecanimEventParamTypes.Int32 => int.TryParse(value, NumberStyles.Integer, CultureInfo.InvariantCulture, out whole),
                MecanimEventParamTypes.Float => float.TryParse(value, NumberStyles.Float, CultureInfo.InvariantCulture, out part),
                MecanimEventParamTypes.Boolean => bool.TryParse(value, out yes),
                _ => true,
            };
        if (!good) { GLog.LogError($"The animation event {Get("EntityName")} {Get("StateName")} {Get("FunctionName")} can't be read"); return; }
        var key = (Get("EntityType"), Get("EntityName"));
        if (!ExcelDatas.TryGetValue(key, out var states)) ExcelDatas[key] = states = [];
        if (!states.TryGetValue(state, out var events)) states[state] = events = [];
        events.Add(new(Get("FunctionName"), time, type, type == MecanimEventParamTypes.String ? value : null, whole, part, yes));
    }

    /// <summary>The events of a model by state; null when it has none.</summary>
    public static Dictionary<int, List<MecanimEvent>> GetAnimEvnetDataByExcelData(eAnimEntityType entityType, string entityName) =>
        LoadExcelTableData() ? ExcelDatas.GetValueOrDefault((GameTypeConverter.GetAnimEntityType(entityType), entityName)) : null;

    /// <summary>Adds what happened between two looks at the animator. A state that was left early doesn't tell the rest.</summary>
    public static void GetEvents_Excel(List<MecanimEvent> found, Dictionary<int, List<MecanimEvent>> events, StateInfo last, StateInfo now)
    {
        var (lastLoops, loops) = (MathF.Floor(last.Time), MathF.Floor(now.Time));
        var (from, to) = (last.Time - lastLoops, now.Time - loops);
        if (last.Hash != now.Hash) Collect(0, to);
        else if (now.Loops)
        {
            if (lastLoops == loops) { Collect(from, to); return; }
            Collect(from, ToTheEnd);
            Collect(0, to);
        }
        else if (lastLoops < 1 && loops < 1)
        {
            // Begun anew before its end.
            if (now.Time < last.Time) Collect(0, to); else Collect(last.Time, now.Time);
        }
        else if (lastLoops < 1) Collect(from, ToTheEnd);
        else if (loops < 1) Collect(0, to);

        void Collect(float start, float end)
        {
            if (!events.TryGetValue(now.Hash, out var list)) return;
            foreach (var moment in list) if (moment.normalizedTime >= start && moment.normalizedTime < end) found.Add(moment);
        }
    }
}

/// <summary>Watches an entity's animator and lets happen what its model's table says.</summary>
public sealed class MecanimEventEmitterWithExcel : Component
{
    const float PollEvery = 0.03f;

    static readonly List<MecanimEvent> Passed = [];
    static void ResetStatics() => Passed.Clear();

    EntityBehaviour _owner;
    Dictionary<int, List<MecanimEvent>> loadedData;
    StateInfo lastState;
    float _pollAt;

    /// <summary>Nothing for a model without events.</summary>
    public static void Attach(BaseEntity entity)
    {
        var type = entity._entityType switch
        {
            eEntityType.Monster => GExcelTableMgr.EntityMonsterTable.TryGetData(entity._entityId) is { MonsterGradeType: >= 4 } ? eAnimEntityType.BossMob : eAnimEntityType.NormalMob,
            eEntityType.NPC => eAnimEntityType.NPC,
            eEntityType.Pet => eAnimEntityType.Pet,
            _ => entity.Is(out BasePlayer _) ? eAnimEntityType.Player : eAnimEntityType.ETC,
        };
        Attach(entity, type, entity._entityData.Prefab);
    }

    /// <summary>The same for a body that belongs to no entity's row: a mount, another shape.</summary>
    public static void Attach(EntityBehaviour entity, eAnimEntityType type, string model)
    {
        var events = GameAnimEventMgr.GetAnimEvnetDataByExcelData(type, model);
        var emitter = entity.Get<MecanimEventEmitterWithExcel>();
        if (events is null && emitter == null) return;
        if (emitter == null) emitter = entity.Owner.Add<MecanimEventEmitterWithExcel>();
        (emitter._owner, emitter.loadedData) = (entity, events);
    }

    protected override void OnUpdate()
    {
        if (loadedData is null || Clock.Time < _pollAt || _owner.MyAnimator == null) return;
        _pollAt = Clock.Time + PollEvery;
        var now = _owner.MyAnimator.Next() is { Hash: not 0 } next ? next : _owner.MyAnimator.Current();
        Passed.Clear();
        GameAnimEventMgr.GetEvents_Excel(Passed, loadedData, lastState, now);
        lastState = now;
        foreach (var moment in Passed)
            switch (moment.functionName)
            {
                case "OnAnimEvent_AnimEnd": _owner.OnAnimEvent_AnimEnd(now.Hash); break;
                case "OnAnimEvent_AllowInput": _owner.OnAnimEvent_AllowInput(now.Hash); break;
                case "OnAnimEvent_MotionConnect": _owner.OnAnimEvent_MotionConnect(now.Hash); break;
                case "OnAnimEvent_MoveConnect": _owner.OnAnimEvent_MoveConnect(now.Hash); break;
                case "OnAnimEvent_MoveStart": _owner.OnAnimEvent_MoveStart(now.Hash); break;
                case "OnAnimEvent_MoveEnd": _owner.OnAnimEvent_MoveEnd(now.Hash); break;
                case "OnAnimEvent_Effect": _owner.OnAnimEvent_Effect(now.Hash, moment.stringParam); break;
                case "OnAnimEvent_Sound": _owner.OnAnimEvent_Sound(now.Hash, moment.stringParam); break;
                case "OnAnimEvent_FootStep": _owner.OnAnimEvent_FootStep(now.Hash); break;
                case "OnAnimEvent_CameraAnim": _owner.OnAnimEvent_CameraAnim(now.Hash, moment.stringParam); break;
                case "OnAnimEvent_AfterImage": _owner.OnAnimEvent_AfterImage(now.Hash, moment.stringParam); break;
                case "OnAnimEvent_JumpEnd": _owner.OnAnimEvent_JumpEnd(now.Hash); break;
                case "OnAnimEvent_Fire": _owner.OnAnimEvent_Fire(now.Hash); break;
            }
    }
}
