/*
 * Builds the list of window sizes when the panel is enabled and fills a row for each; a row's
 * button switches to its size and fills the rows again, so that the mark for the current size
 * moves along.
 */
namespace Vandor.Client;

/// <summary>Developer component that lists all window sizes, to try them out.</summary>
public sealed class ResolutionSelector : Component
{
    static ResolutionManager Sizes => ResolutionManager.instance;

    protected override void OnEnabled()
    {
        Sizes.MakeResolutionList(ResolutionManager.UsualWidth);
        Fill();
    }

    [Callable]
    public void OnClick_Current()
    {
        var (width, height) = Runtime.Platform.Screen;
        GLog.MustLog($"Display resolution is {width}x{height}");
    }

    void Fill() =>
        GUtil.FillRows(
            Owner.Find("sizes"),
            [.. Sizes.FullscreenResolutions.Select((size, index) => (size, index))],
            (row, entry) =>
            {
                var ((width, height), index) = entry;
                var now = (width, height) == (Runtime.Platform.Width, Runtime.Platform.Height) ? "*" : "";
                var native = (width, height) == Runtime.Platform.Screen ? " (native)" : "";
                GUtil.SetUILabelText(row, "txt", $"{width}x{height}{now}{native}");
                GUtil.SetUIButtonOnClickEvent(
                    row.Get<Button>(),
                    () =>
                    {
                        // The index is the size's place in FullscreenResolutions when the row was
                        // filled, so rows must be filled again after that list is rebuilt. Full
                        // screen or windowed stays as it is.
                        Sizes.SetResolution(index, Runtime.Platform.FullScreen);
                        Fill();
                    }
                );
            }
        );
}
