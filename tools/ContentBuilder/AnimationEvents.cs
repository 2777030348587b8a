using System.Globalization;
using System.Xml;
using Vandor.Engine;
using Vandor.GameData;

namespace Vandor.ContentBuilder;

/// <summary>Packs the events of animations: the moments at which a clip triggers a step, a sound or an effect.</summary>
public static class AnimationEvents
{
    static readonly string[] Known =
    [
        "AnimEnd",
        "Effect",
        "Sound",
        "CameraAnim",
        "FootStep",
        "Fire",
        "AllowInput",
        "MotionConnect",
        "MoveConnect",
        "MoveStart",
        "MoveEnd",
        "AfterImage",
        "JumpEnd",
    ];

    /// <summary>
    /// These kinds are written as EntityType, and a "for" line in the event files must spell them
    /// the same way to match what Fighters yields.
    /// </summary>
    const string Pet = "Pet",
        Shape = "ChangeformNormal";
    static readonly string[] Reactions = ["Damage00", "Damage01", "Damage_Down"];

    public static void Make(Build build, GameTables tables)
    {
        var fighters = Fighters(tables)
            .Select(one => (one.Kind, Model: tables.EntityTable.TryGetData(one.Entity)!.Prefab, one.Skills))
            .ToList();
        // Distinct matters because entities can share a prefab: without it, a * line would write
        // the events of that model once per entity.
        var models = fighters
            .Select(static one => (one.Kind, one.Model))
            .Distinct()
            .ToLookup(static one => one.Kind, static one => one.Model);
        // Write fills this with each AnimEnd it writes. The check below adds to it too, so that a
        // state needed by several skills is reported once.
        var ended = new HashSet<(string Kind, string Model, string State)>();
        var text = new StringWriter();
        using (var xml = XmlWriter.Create(text, new XmlWriterSettings { OmitXmlDeclaration = true }))
        {
            // Neither element is ended by hand: disposing the writer closes both, so the text may
            // be read only after the using block.
            xml.WriteStartElement("root");
            xml.WriteStartElement("Datas");
            foreach (var file in build.Files("animations", "*.txt"))
                Write(build, file, xml, models, ended);
        }
        build.BuiltIn.Add("text", "DataTable/AllMecanimEventList", text.ToString());
        // Without this event, the entity would stay in the attack or the reaction.
        foreach (var (kind, model, skills) in fighters)
        foreach (
            var state in skills
                .SelectMany(skill => tables.SkillActiveMotionTable.TryGetDataListById(skill) ?? [])
                .Select(static motion => motion.MotionName)
                .Concat(kind == Pet ? [] : Reactions)
        )
            if (ended.Add((kind, model, state)))
                build.Problems.Add($"animations: the {kind} {model} needs an AnimEnd in {state}");
    }

    /// <summary>All monsters, pets and shapes, with their skills.</summary>
    static IEnumerable<(string Kind, int Entity, IEnumerable<int> Skills)> Fighters(GameTables tables)
    {
        // Structures are skipped. A monster without skills still comes out, with an empty list, so
        // its reactions are checked.
        foreach (var row in tables.EntityMonsterTable.arrayData)
            if (row.IsStructure == 0)
                yield return (
                    row.MonsterGradeType >= 4 ? "BossMob" : "NormalMob",
                    row.EntityID,
                    (tables.EntityMonsterSkillTable.TryGetDataListById(row.EntityID) ?? []).Select(static skill => skill.SkillID)
                );
        foreach (var (pet, skills) in tables.ItemPetSkillTable.dicData)
            yield return (Pet, tables.ItemPetTable.TryGetData(pet)!.EntityID, skills.Select(static skill => skill.SkillID));
        foreach (var (shape, skills) in tables.ItemChangeformSkillTable.dicData)
            yield return (Shape, tables.ItemChangeformTable.TryGetData(shape)!.EntityID, skills.Select(static skill => skill.SkillID));
    }

    /// <summary>Expands "hero_1..3" to hero_1, hero_2 and hero_3. The number replaces {n} in the events below.</summary>
    static IEnumerable<(string Name, string Number)> Range(string model)
    {
        // For "hero_1..3", dots is 6, the name is "hero_", first is 1 and the last number 3, which
        // makes 3 - 1 + 1 = 3 models. Only one digit is read before the dots, while the end may
        // have more: "hero_8..11" gives four.
        var dots = model.IndexOf("..", StringComparison.Ordinal);
        if (dots < 1)
            return [(model, "")];
        var (name, first) = (model[..(dots - 1)], model[dots - 1] - '0');
        return Enumerable
            .Range(first, int.Parse(model[(dots + 2)..], CultureInfo.InvariantCulture) - first + 1)
            .Select(n => (name + n, n.ToString(CultureInfo.InvariantCulture)));
    }

    static void Write(
        Build build,
        string file,
        XmlWriter xml,
        ILookup<string, string> all,
        HashSet<(string Kind, string Model, string State)> ended
    )
    {
        string[] kinds = [],
            states = [];
        (string Name, string Number)[] models = [];
        var number = 0;
        foreach (var line in File.ReadLines(file))
        {
            // Counted before anything is skipped, so that problems show the file's real line,
            // starting at one.
            number++;
            var words = line.Split('#')[0].Split(' ', StringSplitOptions.RemoveEmptyEntries);
            if (words.Length == 0)
                continue;
            // A line such as "for Pet cat,hero_1..3: Attack00 Run" applies to the events below it
            // until the next one. The colon must touch the list of models, as words are split at
            // spaces. Before the first such line, kinds is empty and events write nothing.
            if (words is ["for", var who, var which, .. var rest] && which.EndsWith(':'))
            {
                (kinds, models, states) = (who.Split(','), [.. which[..^1].Split(',').SelectMany(Range)], rest);
                continue;
            }
            if (
                words.Length < 2
                || !float.TryParse(words[0], NumberStyles.Float, CultureInfo.InvariantCulture, out var time)
                || !Known.Contains(words[1])
            )
            {
                build.Problem(file, number, $"'{line.Trim()}' isn't an event: write its time and one of {string.Join(", ", Known)}");
                continue;
            }
            // A * counts only when it stands alone; it takes the models of the kind from the
            // tables and leaves {n} empty. A kind without fighters gives an empty group, not an
            // error.
            foreach (var kind in kinds)
            foreach (var model in models is [("*", _)] ? all[kind].Select(static model => (Name: model, Number: "")) : models)
            {
                if (words is [_, "Sound", var sound, ..] && !build.Sounds.Contains(sound.Replace("{n}", model.Number)))
                    build.Problem(file, number, $"there is no sound '{sound}' in the table Sound");
                foreach (var state in states)
                {
                    if (words[1] == "AnimEnd")
                        ended.Add((kind, model.Name, state));
                    // For the model hero_2, "0.4 Sound hit_{n}" becomes OnAnimEvent_Sound at 0.4
                    // with the String parameter hit_2.
                    xml.WriteStartElement("data");
                    foreach (
                        var (name, value) in ((string, string)[])
                            [
                                ("EntityName", model.Name),
                                ("EntityType", kind),
                                ("StateName", state),
                                ("StateFullPathHash", Animator.HashOf("Base Layer." + state).ToString(CultureInfo.InvariantCulture)),
                                ("NormalizedTime", time.ToString(CultureInfo.InvariantCulture)),
                                ("FunctionName", "OnAnimEvent_" + words[1]),
                                ("ParameterType", words.Length > 2 ? "String" : ""),
                                ("Parameter", string.Join(' ', words.Skip(2)).Replace("{n}", model.Number)),
                            ]
                    )
                        xml.WriteAttributeString(name, value);
                    xml.WriteEndElement();
                }
            }
        }
    }
}
