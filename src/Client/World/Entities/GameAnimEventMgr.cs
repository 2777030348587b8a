using System.Globalization;
using System.Xml;

namespace Vandor.Client;

/// <summary>Table of each model's animation events, and the search for those that an animator has passed since the last check.</summary>
public static class GameAnimEventMgr
{
    const string Path = "DataTable/AllMecanimEventList";
    const float ToTheEnd = 1.00001f;

    static Dictionary<(string Type, string Name), Dictionary<int, List<MecanimEvent>>> ExcelDatas;

    // Events of animators that belong to no entity, one dictionary for each layer.
    static readonly Dictionary<AnimationSet, Dictionary<int, List<MecanimEvent>>[]> SharedDatas = [];

    static void ResetStatics()
    {
        ExcelDatas = null;
        SharedDatas.Clear();
    }

    public static bool IsLoadExcelTableData() => ExcelDatas is { Count: > 0 };

    public static bool LoadExcelTableData(string filePath = Path)
    {
        if (IsLoadExcelTableData())
            return true;
        ExcelDatas ??= [];
        if (Resources.Load<string>(filePath) is not { } text)
        {
            GLog.LogError($"[X] AnimEventMgr :: LoadExcelTableData - Load is Failed [{filePath}]");
            return false;
        }
        using var reader = XmlReader.Create(
            new StringReader(text.Trim()),
            new XmlReaderSettings { DtdProcessing = DtdProcessing.Prohibit }
        );
        while (reader.Read())
            if (reader.NodeType == XmlNodeType.Element && reader.Name == "data")
                Add(reader);
        return true;
    }

    // An invalid row is skipped; the other rows still count.
    static void Add(XmlReader row)
    {
        string Get(string name) => row.GetAttribute(name) ?? "";
        var (type, value) = (GameTypeConverter.GetMecanimEventParamTypesByString(Get("ParameterType")), Get("Parameter"));
        var (whole, part, yes) = (0, 0f, false);
        var good =
            int.TryParse(Get("StateFullPathHash"), NumberStyles.Integer, CultureInfo.InvariantCulture, out var state)
                & float.TryParse(Get("NormalizedTime"), NumberStyles.Float, CultureInfo.InvariantCulture, out var time)
            && type switch
            {
                MecanimEventParamTypes.Int32 => int.TryParse(value, NumberStyles.Integer, CultureInfo.InvariantCulture, out whole),
                MecanimEventParamTypes.Float => float.TryParse(value, NumberStyles.Float, CultureInfo.InvariantCulture, out part),
                MecanimEventParamTypes.Boolean => bool.TryParse(value, out yes),
                _ => true,
            };
        if (!good)
        {
            GLog.LogError($"The animation event {Get("EntityName")} {Get("StateName")} {Get("FunctionName")} can't be read");
            return;
        }
        var key = (Get("EntityType"), Get("EntityName"));
        if (!ExcelDatas.TryGetValue(key, out var states))
            ExcelDatas[key] = states = [];
        if (!states.TryGetValue(state, out var events))
            states[state] = events = [];
        events.Add(new(Get("FunctionName"), time, type, type == MecanimEventParamTypes.String ? value : null, whole, part, yes));
    }

    /// <summary>A model's events by state; null if it has none.</summary>
    public static Dictionary<int, List<MecanimEvent>> GetAnimEvnetDataByExcelData(eAnimEntityType entityType, string entityName) =>
        LoadExcelTableData() ? ExcelDatas.GetValueOrDefault((GameTypeConverter.GetAnimEntityType(entityType), entityName)) : null;

    /// <summary>The events that a component lists for an animator, for each of its layers.</summary>
    public static Dictionary<int, List<MecanimEvent>>[] LoadData(MecanimEventData asset, AnimationSet animations)
    {
        var layers = new Dictionary<int, List<MecanimEvent>>[animations.Layers.Length];
        for (var layer = 0; layer < layers.Length; layer++)
            layers[layer] = [];
        foreach (var entry in asset.data)
            if (entry.animatorController == animations && entry.layer >= 0 && entry.layer < layers.Length)
                layers[entry.layer][entry.stateNameHash] = [.. entry.events];
        return layers;
    }

    /// <summary>Registers the events. Objects with the same animations bring the same list, which is added once.</summary>
    public static void SetEventDataSource(MecanimEventData asset)
    {
        foreach (var entry in asset.data)
            if (entry.animatorController != null)
                SharedDatas.TryAdd(entry.animatorController, LoadData(asset, entry.animatorController));
    }

    public static Dictionary<int, List<MecanimEvent>>[] SharedEvents(AnimationSet animations) => SharedDatas.GetValueOrDefault(animations);

    /// <summary>Adds the events that all layers have passed since the last check, and saves the present states for the next one.</summary>
    public static void GetEvents(
        List<(MecanimEvent Event, EventContext Context)> found,
        Dictionary<int, List<MecanimEvent>>[] events,
        Animator animator,
        StateInfo[] last
    )
    {
        for (var layer = 0; layer < last.Length; layer++)
        {
            var now = animator.Current(layer);
            GetEvents(found, events[layer], animator, last[layer], now, animator.Set.Id, layer);
            last[layer] = now;
        }
    }

    /// <summary>Adds the events that a layer has passed between two checks; of a state that ended early, only the critical ones.</summary>
    public static void GetEvents(
        List<(MecanimEvent Event, EventContext Context)> found,
        Dictionary<int, List<MecanimEvent>> events,
        Animator animator,
        StateInfo last,
        StateInfo now,
        int controllerId = 0,
        int layer = 0
    )
    {
        var (lastLoops, loops) = (Math.Floor(last.Time), Math.Floor(now.Time));
        var (from, to) = (last.Time - lastLoops, now.Time - loops);
        if (last.Hash != now.Hash)
        {
            Collect(now, 0, to);
            if (!last.Loops && lastLoops < 1)
                Collect(last, from, ToTheEnd, onlyCritical: true);
        }
        else if (now.Loops)
        {
            if (lastLoops == loops)
            {
                Collect(now, from, to);
                return;
            }
            Collect(now, from, ToTheEnd);
            Collect(now, 0, to);
        }
        else if (lastLoops < 1 && loops < 1)
        {
            // The state was restarted before its end.
            if (now.Time < last.Time)
                Collect(now, 0, to);
            else
                Collect(now, last.Time, now.Time);
        }
        else if (lastLoops < 1)
            Collect(now, from, ToTheEnd);
        else if (loops < 1)
            Collect(now, 0, to);

        void Collect(StateInfo state, double start, double end, bool onlyCritical = false)
        {
            if (!events.TryGetValue(state.Hash, out var list))
                return;
            foreach (var moment in list)
                if (
                    moment.isEnable
                    && moment.normalizedTime >= start
                    && moment.normalizedTime < end
                    && (moment.critical || !onlyCritical)
                    && moment.condition.Test(animator)
                )
                    found.Add((moment, new(controllerId, layer, state.Hash, state.TagHash)));
        }
    }
}
