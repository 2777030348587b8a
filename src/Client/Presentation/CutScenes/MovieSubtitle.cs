namespace Vandor.Client;

/// <summary>Film or cutscene whose time subtitles can follow.</summary>
public interface IMovie
{
    /// <summary>Time since the start of the film, in milliseconds.</summary>
    int Position { get; }
}

/// <summary>Component that shows the subtitles of a film while it plays.</summary>
public sealed class MovieSubtitle : Component
{
    /// <summary>File with the subtitles of the opening film.</summary>
    public const string Opening = "Films/Opening";
    const float LastStays = 10;

    readonly record struct SubtitleData(float startTime, float duration, string context);

    readonly List<SubtitleData> mSubtitlesList = [];
    Label mLabelSubtitles;
    IMovie mPlayer;
    float mBlendTime = 0.25f;
    int mLastSubtitlesListIndex;

    protected override void OnCreated()
    {
        mLabelSubtitles = GUtilCore.GetChild<Label>(Owner, "BG/Label");
        mLabelSubtitles.Alpha = 0;
    }

    public void SetMediaPlayer(IMovie player)
    {
        mPlayer = player;
        UpdateLabel();
    }

    public void SetBlendTime(float time) => mBlendTime = time;

    /// <summary>Loads the subtitles that the tables have for a film. If there are none, nothing changes.</summary>
    public void SetSubtitleByEntityId(int entityId)
    {
        if (GExcelTableMgr.EntityMovieSubtitleTable.TryGetDataListById(entityId) is { } rows)
            Set(rows.Select(row => new SubtitleData(row.Time, row.Duration, GetLanguageDialogText(row.SubtitleKey))));
    }

    /// <summary>Follows a film with the subtitles from a file in the bundles, which contains all languages.</summary>
    public void Play(IMovie film, string file)
    {
        SetMediaPlayer(film);
        var language = Startup.VariantOf("");
        SetSubtitle(
            Resources.Load<string>(file) is { } text
                ? SubtitlesParser.ParseText(file, text)?.FindAll(line => line.mClass_Name == language)
                : null
        );
    }

    public void SetSubtitle(string subtitlePath) => SetSubtitle(SubtitlesParser.Parse(subtitlePath));

    /// <summary>Sets the subtitles. Each stays until the next one begins. An empty one is written as "&amp;nbsp;".</summary>
    public void SetSubtitle(List<SubtitlesParser.MySMI> subtitlesList) =>
        Set(
            (subtitlesList ?? [])
                .Select(
                    (line, i) =>
                        new SubtitleData(
                            line.mSync_Start / 1000f,
                            i + 1 < subtitlesList.Count ? (subtitlesList[i + 1].mSync_Start - line.mSync_Start) / 1000f : LastStays,
                            line.mContext
                        )
                )
                .Where(line => !line.context.Contains("&nbsp;"))
        );

    void Set(IEnumerable<SubtitleData> subtitles)
    {
        mSubtitlesList.Clear();
        mSubtitlesList.AddRange(subtitles);
        mLastSubtitlesListIndex = 0;
        UpdateLabel();
    }

    protected override void OnUpdate() => UpdateLabel();

    void UpdateLabel()
    {
        if (mPlayer == null || mSubtitlesList.Count == 0)
            return;
        var time = mPlayer.Position * 0.001f;
        var index = mSubtitlesList.FindIndex(
            mLastSubtitlesListIndex,
            line => line.startTime <= time && time < line.startTime + line.duration
        );
        if (index < 0)
        {
            mLabelSubtitles.Alpha = 0;
            return;
        }
        mLastSubtitlesListIndex = index;
        var (start, duration, text) = mSubtitlesList[index];
        var since = time - start;
        mLabelSubtitles.Alpha = mBlendTime <= 0 ? 1 : Math.Clamp(Math.Min(since, duration - since) / mBlendTime, 0, 1);
        mLabelSubtitles.Text = text.Replace("\\n", "\n");
    }
}

/// <summary>Parser for subtitle files in the SAMI format.</summary>
public static class SubtitlesParser
{
    public readonly record struct MySMI(int mSync_Start, string mClass_Name, string mContext);

    /// <summary>Returns null if the file has no subtitles, or a line that can't be parsed.</summary>
    public static List<MySMI> Parse(string path)
    {
        var name = Path.GetFileName(path);
        try
        {
            return ParseText(name, File.ReadAllText(path));
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            GLog.LogError($"{name}: {error.Message}");
            return null;
        }
    }

    /// <summary>Parses the text of a subtitle file, for files in bundles.</summary>
    public static List<MySMI> ParseText(string name, string text)
    {
        try
        {
            return Parse(new StringReader(text));
        }
        catch (Exception error) when (error is FormatException or OverflowException)
        {
            GLog.LogError($"{name}: {error.Message}");
            return null;
        }
    }

    static List<MySMI> Parse(TextReader file)
    {
        if (!Has(file.ReadLine(), "<SAMI>"))
        {
            GLog.LogWarning("해당 파일은 자막 파일이 아닙니다");
            return null;
        }
        for (string skipped; !Has(skipped = file.ReadLine(), "<BODY>"); )
            if (skipped == null)
            {
                GLog.LogWarning("해당 파일은 실제 자막을 가지고 있지 않습니다.");
                return null;
            }
        var subtitles = new List<MySMI>();
        var line = file.ReadLine();
        while (line != null)
        {
            if (line.Length == 0)
            {
                line = file.ReadLine();
                continue;
            }
            if (line[0] != '<' || Has(line, "</BODY>"))
                break;
            var head = line;
            var syncEnd = head.IndexOf('>');
            var (start, name) = (
                int.Parse(ValueOf(head, 1, syncEnd), System.Globalization.CultureInfo.InvariantCulture),
                ValueOf(head, syncEnd + 2, head.IndexOf('>', syncEnd + 1))
            );
            var text = "\n";
            line = file.ReadLine();
            if (head[^1] == '>')
            {
                text = line;
                while ((line = file.ReadLine()) != null && !Has(line, "<SYNC"))
                    text += line;
                text = ConvertString(text ?? "");
            }
            subtitles.Add(new(start, name, text));
        }
        return subtitles;
    }

    static bool Has(string line, string tag) => line != null && line.Contains(tag, StringComparison.OrdinalIgnoreCase);

    static string ValueOf(string line, int from, int to) =>
        from < to && line[from..to].Split('=') is { Length: > 1 } parts
            ? parts[1].Trim()
            : throw new FormatException("not the start of a subtitle: " + line);

    /// <summary>Removes the tags from a subtitle, but keeps its line breaks.</summary>
    public static string ConvertString(string str)
    {
        str = str.Replace("<br>", "\n");
        while (str.IndexOf('<') is >= 0 and var open && str.IndexOf('>') is var close && close > open)
            str = str.Remove(open, close - open + 1);
        return str;
    }
}
