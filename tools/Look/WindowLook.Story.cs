#nullable disable
using Vandor.Play.Tests;

namespace Vandor.Look;

// Takes pictures of the story, to check that each shows what its line is about.
static partial class WindowLook
{
    const int StrongEnough = 40;

    /// <summary>Keeps the hero alive in fights.</summary>
    static void Heal(Game game)
    {
        if (Clock.Frame % 5 == 0)
            game.Server.Loop.Ask(() => game.Hero().Health = game.Hero().MaxHealth);
    }

    /// <summary>Plays these quests with a strong hero, and takes a picture of each line in their dialogues and cutscenes.</summary>
    public static int Story(string folder, int from, int until, (int Width, int Height) size) =>
        Draw(
            size,
            still =>
            {
                Directory.CreateDirectory(folder);
                using var game = new Game(
                    options => (options.Born, options.People) = (hero => (hero.Level, hero.Quest) = (StrongEnough, from), 0),
                    still
                );
                game.SpareLine("A lost connection would only delay the pictures.");
                game.Enter();
                var (read, line) = ("", 0);
                while (ConstQuest.GetMainQuestProgressInfo() is { quest_id: not 0 } main && main.quest_id <= until)
                {
                    Runtime.Step(1 / 30f);
                    Heal(game);
                    var isTalk = PopupDialog.IsOpen;
                    var text =
                        isTalk ? Game.Text("PopupDialog/txt_dailog")
                        : PopupCutScene.IsOpen ? CutSceneUIMgr.instance.Subtitle
                        : "";
                    if (text != "" && text != read)
                    {
                        var name = $"{main.quest_id:00}_{main.quest_objective_index}_{++line:000}";
                        // A dialogue's background stops moving during the first line. The camera of a cutscene moves on, so its end is
                        // shown, too.
                        still.Watch(isTalk ? 1.2f : 0.8f);
                        still.Take(Path.Combine(folder, name + ".png"));
                        if (!isTalk)
                        {
                            game.Settle(2.6);
                            still.Take(Path.Combine(folder, name + "_end.png"));
                        }
                        Console.WriteLine($"{name}: {text}");
                    }
                    read = text;
                    Game.PlayOn();
                }
                return 0;
            }
        );
}
