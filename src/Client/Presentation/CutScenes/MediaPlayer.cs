namespace Vandor.Client;

/// <summary>Player of films over the whole screen. A film is a series of images that move slowly, each a <see cref="FilmPicture"/>. A film
/// that doesn't exist ends as soon as it is played.</summary>
public sealed class MediaPlayer : Component, IMovie
{
    FilmPicture[] mPictures = [];
    SceneObject mFilm;
    float mTime;

    public event Action Ended;

    public bool Loop { get; set; }
    public bool Playing { get; private set; }

    public int Position => (int)(mTime * 1000);

    public void Open(string bundle, string name)
    {
        Unload();
        mFilm = GUtilCore.NewPrefabGameObj(Resources.Load<SceneObject>(bundle, name), Owner, name);
        if (mFilm != null)
            mPictures = [.. mFilm.GetAllInChildren<FilmPicture>(inactive: true)];
    }

    public void Play()
    {
        (mTime, Playing) = (0, true);
        Show();
    }

    public void Stop() => Playing = false;

    public void Unload()
    {
        Stop();
        GUtilCore.SafeDestroy(mFilm);
        (mFilm, mPictures) = (null, []);
    }

    protected override void OnUpdate()
    {
        if (!Playing)
            return;
        mTime += Clock.Delta;
        Show();
    }

    void Show()
    {
        var left = mTime;
        foreach (var picture in mPictures)
        {
            picture.Film(left);
            left -= picture.Length;
        }
        if (left < 0)
            return;
        if (Loop && mPictures.Length > 0)
        {
            mTime = left;
            return;
        }
        Stop();
        Ended?.Invoke();
    }
}

/// <summary>Image of a film, with its duration, zoom and movement.</summary>
public sealed class FilmPicture : Component
{
    const float Fade = 0.9f;

    public float Length = 5,
        Zoom = 1,
        ZoomTo = 1.08f;
    public Vector3 Place,
        PlaceTo;

    Widget mPicture;

    public void Film(float time)
    {
        var isSeen = time >= 0 && time < Length;
        Owner.SetActive(isSeen);
        if (!isSeen)
            return;
        if (mPicture == null)
            mPicture = GetInChildren<Widget>();
        var rate = time / Length;
        (Transform.LocalPosition, Transform.LocalScale) = (Vector3.Lerp(Place, PlaceTo, rate), new(Zoom + (ZoomTo - Zoom) * rate));
        mPicture.Alpha = Math.Clamp(Math.Min(time, Length - time) / Fade, 0, 1);
    }
}
