using System.Globalization;
using System.Xml;
using Vandor.Engine;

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

    public static void Make(Build build)
    {
        var text = new StringWriter();
        using (var xml = XmlWriter.Create(text, new XmlWriterSettings { OmitXmlDeclaration = true }))
        {
            xml.WriteStartElement("root");
            xml.WriteStartElement("Datas");
            foreach (var file in build.Files("animations", "*.txt"))
                Write(build, file, xml);
        }
        build.BuiltIn.Add("text", "DataTable/AllMecanimEventList", text.ToString());
    }

    /// <summary>Expands "hero_1..3" to hero_1, hero_2 and hero_3. The number replaces {n} in the events below.</summary>
    static IEnumerable<(string Name, string Number)> Range(string model)
    {
        var dots = model.IndexOf("..", StringComparison.Ordinal);
        if (dots < 1)
            return [(model, "")];
        var (name, first) = (model[..(dots - 1)], model[dots - 1] - '0');
        return Enumerable
            .Range(first, int.Parse(model[(dots + 2)..], CultureInfo.InvariantCulture) - first + 1)
            .Select(n => (name + n, n.ToString(CultureInfo.InvariantCulture)));
    }

    static void Write(Build build, string file, XmlWriter xml)
    {
        string[] kinds = [],
            states = [];
        (string Name, string Number)[] models = [];
        var number = 0;
        foreach (var line in File.ReadLines(file))
        {
            number++;
            var words = line.Split('#')[0].Split(' ', StringSplitOptions.RemoveEmptyEntries);
            if (words.Length == 0)
                continue;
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
            foreach (var kind in kinds)
            foreach (var model in models)
            {
                if (words is [_, "Sound", var sound, ..] && !build.Sounds.Contains(sound.Replace("{n}", model.Number)))
                    build.Problem(file, number, $"there is no sound '{sound}' in the table Sound");
                foreach (var state in states)
                {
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
