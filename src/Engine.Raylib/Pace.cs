using System.Diagnostics;
using Raylib_cs;

namespace Vandor.Engine.Window;

/// <summary>Keeps the frame rate. If frames take too long, the world is rendered at a lower resolution until there is time again.</summary>
sealed class Pace
{
    const double TooLong = 0.031,
        Smoothing = 0.06;

    // Return to a higher resolution only if its frames would certainly be in time. Otherwise the image would flicker between two
    // resolutions.
    const double InTime = 0.025;
    const int Settles = 45;
    static readonly float[] Shares = [1, 0.85f, 0.72f, 0.6f];

    readonly Stopwatch _clock = Stopwatch.StartNew();
    double _usual;
    int _step,
        _frames;

    /// <summary>Resolution at which the world is rendered, relative to the window's in each direction.</summary>
    public float Share => Adapts ? Shares[_step] : 1;
    public bool Adapts { get; set; } = true;

    /// <summary>Waits until the next frame is due. Returns whether there was time left to wait.</summary>
    public bool Wait(int limit, bool drawsWorld)
    {
        var took = _clock.Elapsed.TotalSeconds;
        if (drawsWorld)
            Judge(took);
        var left = limit > 0 ? 1.0 / limit - took : 0;
        if (left > 0.0005)
            Raylib.WaitTime(left);
        _clock.Restart();
        return left > 0.0005;
    }

    void Judge(double took)
    {
        // A frame this long is caused by loading or by the window being moved, not by drawing.
        if (took > 0.25)
            return;
        _usual += (took - _usual) * Smoothing;
        if (++_frames < Settles)
            return;
        if (_usual > TooLong && _step < Shares.Length - 1)
            Go(1);
        else if (_step > 0 && _usual * Math.Pow(Shares[_step - 1] / Shares[_step], 2) < InTime)
            Go(-1);
    }

    void Go(int steps) => (_step, _frames) = (_step + steps, 0);
}
