namespace Vandor.Play.Tests;

/// <summary>Options that act and stay, notes and pages, and who may be heard.</summary>
public class SettingsTest
{
    static string Page =>
        SceneObject.FindActive("PopupGMNoteWeb/WebView/Scroll/txt_page") is var page && page != null ? page.Get<Label>().Text : "";

    [Fact]
    public void ANoteLeadsToItsPageAndEachWindowHasOne()
    {
        using var game = new Game(options => options.Note = "Hello. [url={0}help/en/bag.html]Read[/url]");
        game.Enter();
        game.Tap("btn_note");
        var note = SceneObject.FindActive("PopupGMNoteUI/TXT/ScrollView/txt_message").Get<Label>();
        Assert.Contains($"[url={game.Server.Web.Root}help/en/bag.html]", note.Text);
        game.Server.Options.Note = "";
        game.Until(() => SceneObject.FindActive("btn_note") == null, "the note's end");
        PopupUIMgr.instance.CloseAllPopup();

        SettingUIOptions._setLanguage = (int)eLanguage.ko;
        GameUIWndMgr.instance.OpenWindow(eMenuType.Inventory, true);
        game.Tap("PopupTopMenu/Top/spr_top_wnd/Help");
        game.Until(() => Page.Contains("가방"), "the page about bags");
        // Every entry of the menu leads to a page that is there, in both languages.
        foreach (
            var address in GExcelTableMgr
                .UISubCategoryTable.arrayData.Select(row => row.HelpPageURL)
                .Where(address => address?.Length > 0)
                .Distinct()
        )
        foreach (var language in (string[])["en", "ko"])
            Assert.True(
                File.Exists(Path.Combine(Resources.ContentFolder, "pages", $"help_{language}_{Path.GetFileName(address)}")),
                $"{address} in {language}"
            );
        // Only the web is opened, whatever an address says.
        PopupGMNoteWeb.Open("file:///etc/hosts");
        game.Until(() => Page == ConstUtil.GetLanguageText("UI_Web_Missing"), "a refusal");
        PopupUIMgr.instance.CloseAllPopup();
    }
}
