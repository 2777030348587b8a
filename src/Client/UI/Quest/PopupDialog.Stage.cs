namespace Vandor.Client;

// The speakers' 3D models in front of the paused world.
public sealed partial class PopupDialog
{
    const float Aside = 1.1f,
        AsideNarrow = 0.9f,
        Wing = 2.5f,
        Depth = 3,
        mCharHight = -1.9f,
        Size = 1.5f,
        Entrance = 0.3f,
        Yaw = 145;
    const int Face = 1;

    /// <summary>Seconds of lip movement for each byte of the text in UTF-8. A Korean letter has three bytes, because it is a whole
    /// syllable.</summary>
    const float Letter = 0.05f,
        Shortest = 0.8f,
        Longest = 8;

    readonly SceneObject[] _shown = new SceneObject[2];
    Animator _speaker;
    readonly Dictionary<int, SceneObject> mGoCharList = [];

    static bool Is43Ratio() => Runtime.Platform.Width * 3 == Runtime.Platform.Height * 4;

    void CreateCharacter(int slot, int character, bool speaks)
    {
        // The model of a character who only listens is loaded when he speaks for the first time.
        var model =
            character is 0 or < MyPlayer ? null
            : mGoCharList.TryGetValue(character, out var known) ? known
            : speaks ? LoadModel(character)
            : null;
        if (_shown[slot] != model)
        {
            if (_shown[slot] != null)
                _shown[slot].SetActive(false);
            _shown[slot] = model;
            if (model != null)
                CharacterEntryEffect(model, slot == 0, character);
        }
        if (model == null || model.Active == speaks)
            return;
        model.SetActive(speaks);
        // My hero's equipment may not have been loaded yet when the model was hidden.
        if (speaks && character == MyPlayer)
            model.Get<ModelObj>().LoadMyUICharModel();
    }

    SceneObject LoadModel(int character)
    {
        var row = GExcelTableMgr.EntityTable.TryGetData(character == MyPlayer ? GetCurrentPlayerClassId_Int() : character);
        if (row == null)
            return null;
        var model = new SceneObject(character.ToString(), stage.Transform) { Layer = Layers.UI3D };
        var figure = model.Add<ModelObj>();
        figure._Layer = Layers.UI3D;
        if (character == MyPlayer)
            figure.LoadMyUICharModel();
        else
            figure.LoadUIModel(row, true);
        GUtilCore.SetLayer(model, Layers.UI3D);
        model.Transform.LocalScale = new(Size);
        model.Add<UIEntityAnimator>();
        mGoCharList.Add(character, model);
        return model;
    }

    static void CharacterEntryEffect(SceneObject model, bool left, int character)
    {
        var row = GExcelTableMgr.EntityTable.TryGetData(character == MyPlayer ? GetCurrentPlayerClassId_Int() : character);
        var side = left ? -1 : 1;
        var place = new Vector3(row.DialogOffsetX, row.DialogOffsetY + mCharHight, row.DialogOffsetZ + Depth);
        model.SetActive(true);
        model.Transform.LocalEuler = new(0, -side * Yaw, 0);
        model.Transform.LocalPosition = place + new Vector3(side * Wing, 0, 0);
        TweenPosition.Begin(model, Entrance, place with { X = side * (Is43Ratio() ? AsideNarrow : Aside) });
    }

    /// <summary>Moves the speaker's lips for as long as the line takes.</summary>
    void Speak(int slot, string line)
    {
        Hush();
        _speaker = _shown[slot] == null ? null : _shown[slot].GetInChildren<Animator>(inactive: true);
        if (_speaker != null)
            _speaker.CrossFade("Speak", 0.1f, Face);
        Delay(Hush, Math.Clamp(System.Text.Encoding.UTF8.GetByteCount(line) * Letter, Shortest, Longest));
    }

    /// <summary>Stops the lip movement and the voice.</summary>
    void Hush()
    {
        Cancel(Hush);
        GUtilCore.StopSpeech();
        if (_speaker != null)
            _speaker.CrossFade("Calm", 0.2f, Face);
        _speaker = null;
    }

    void ClearStage()
    {
        Hush();
        foreach (var model in mGoCharList.Values)
            GUtilCore.SafeDestroy(model);
        mGoCharList.Clear();
        Array.Clear(_shown);
    }
}
