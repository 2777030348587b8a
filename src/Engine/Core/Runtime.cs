using System.Collections.Concurrent;
using System.Diagnostics;
using Vandor.Base;

namespace Vandor.Engine;

/// <summary>Runs the engine frame by frame. Without a window, the same frame runs but nothing is drawn.</summary>
public static class Runtime
{
    static readonly ConcurrentQueue<Action> Posted = new();
    static readonly List<Action> ResetActions = [];
    static float _fixedRest;
    static long _lastStep;

    /// <summary>The window, sound and input. Until one is set, a silent platform that draws nothing.</summary>
    public static IPlatform Platform { get; private set; } = new SilentPlatform();
    public static bool Quitting { get; private set; }

    /// <summary>Called after each frame. With stepped time, tests let the server and the network catch up here.</summary>
    public static Action? Stepped { get; set; }

    /// <summary>Called before the program ends, while all objects still exist and frames still run.</summary>
    public static Action? Ending { get; set; }

    /// <summary>Resets the engine to its initial state with nothing loaded. Tests pass stepped time.</summary>
    public static void Start(IPlatform? platform = null, bool stepped = false)
    {
        Quitting = false;
        (Stepped, Ending) = (null, null);
        _fixedRest = 0;
        Posted.Clear();
        Registry.Reset();
        Lifecycle.Reset();
        FrameLists.Reset();
        Routines.Reset();
        TimedCalls.Reset();
        Scenes.Reset();
        Clock.Reset(stepped);
        // No foreach: a reset action may be the first use of a class that registers another one.
        for (var i = 0; i < ResetActions.Count; i++)
            ResetActions[i]();
        _lastStep = Stopwatch.GetTimestamp();
        Platform = platform ?? new SilentPlatform();
    }

    /// <summary>Registers an action that resets static state at each <see cref="Start"/>.</summary>
    public static void OnStart(Action reset)
    {
        lock (ResetActions)
            ResetActions.Add(reset);
    }

    /// <summary>Runs an action on the main thread at the start of the next frame; safe from any thread.</summary>
    public static void Post(Action action) => Posted.Enqueue(action);

    /// <summary>Runs a frame and advances the clock by the real time since the last one, however fast the machine draws.</summary>
    public static void StepByClock()
    {
        var seconds = Stopwatch.GetElapsedTime(_lastStep).TotalSeconds;
        _lastStep = Stopwatch.GetTimestamp();
        Step((float)Math.Max(seconds, 0.0001));
    }

    public static void Step(float seconds = 1 / 60f)
    {
        Clock.Advance(seconds);
        Input.Sample();
        RunPosted();
        Scenes.FinishLoads();
        Lifecycle.RunStarts();
        UI.Events.Run();
        FrameLists.Update();
        Navigation.MoveAgents();
        Routines.Run();
        TimedCalls.Run();
        Animator.PoseAll();
        ParticleSystem.StepAll();
        FrameLists.LateUpdate();
        Lifecycle.DestroyMarked();
        UI.Layouting.Settle();
        Platform.Draw();
        // The graphics driver works on the frame meanwhile.
        FixedSteps();
        Platform.Show();
        Lifecycle.DestroyMarked();
        Stepped?.Invoke();
    }

    static void RunPosted()
    {
        for (var count = Posted.Count; count > 0 && Posted.TryDequeue(out var action); count--)
        {
            try
            {
                action();
            }
            catch (Exception error)
            {
                Log.Error("Error in a posted action", error);
            }
        }
    }

    static void FixedSteps()
    {
        _fixedRest += Clock.Delta;
        while (_fixedRest >= Clock.FixedStep)
        {
            _fixedRest -= Clock.FixedStep;
            Physics.Step();
        }
    }

    public static void SetFocus(bool focused) => Lifecycle.Broadcast(c => c.OnFocus(focused), "OnFocus");

    public static void SetPause(bool paused) => Lifecycle.Broadcast(c => c.OnPause(paused), "OnPause");

    /// <summary>Asks the program to end after this frame.</summary>
    public static void Quit() => Quitting = true;

    /// <summary>Calls OnQuit on every component, destroys everything and saves the preferences.</summary>
    public static void End()
    {
        Ending?.Invoke();
        Lifecycle.Broadcast(static c => c.OnQuit(), "OnQuit");
        Scenes.DestroyAll();
        Preferences.Save();
        Secrets.Save();
        Log.Flush();
    }
}
