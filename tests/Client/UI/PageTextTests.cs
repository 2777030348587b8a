/*
 * Feeds HTML fragments to PageText.Read together with a page address and compares the returned
 * string, in which colour, bold and links are written as bracket tags. Each theory row mixes a few
 * elements, and a separate fact passes very deep nesting, where just the start of the result is
 * checked.
 */
namespace Vandor.Client.Tests;

public class PageTextTests
{
    /// <summary>
    /// Relative links are resolved against the address passed in, so more.html lands below its /a/
    /// folder, unless a base element names another host. Square brackets in the page become round
    /// ones, so [b] can't act as a tag.
    /// </summary>
    [Theory]
    [InlineData("<h1>News</h1><p>One\n  two</p><!-- <p>not yet</p> --><p>three", "[ffe0a0][b]News[-][/b]\n\nOne two\n\nthree")]
    [InlineData(
        "<a class=x href='/terms?a=1&amp;b=2'>The <b>terms</b></a>.",
        "[url=http://page.test/terms?a=1&b=2][8fc8ff]The terms[-][/url]."
    )]
    [InlineData("<a href=more.html>More</a> <a href='javascript:x()'>No</a>", "[url=http://page.test/a/more.html][8fc8ff]More[-][/url] No")]
    [InlineData("<a href=\"message:close\">Back</a>", "[url=message:close][8fc8ff]Back[-][/url]")]
    [InlineData(
        "<table><tr><th>Day<th>Gift</tr><tr><td><p>1</p></td><td>Gold</td></tr></table><ul><li>a<li>b</ul>",
        "Day | Gift\n1 | Gold\n\na\n\nb"
    )]
    [InlineData("<table><tr><td><h2>Old</h2><p>x</p><p>y</p></td></tr></table>", "[ffe0a0][b]Old[-][/b]\n\nx\n\ny")]
    [InlineData(
        "<head><title>t</title><base href=//other.test></head><script>1 < 2</script>[b]&nbsp;&lt;<a href=x>z</a>",
        "(b)\u00a0<[url=http://other.test/x][8fc8ff]z[-][/url]"
    )]
    [InlineData("a<br>b<pre>c\nd</pre>", "a\nb\n\nc\nd")]
    [InlineData("", "")]
    [InlineData("<frameset><frame src=x></frameset>", "")]
    public void A_page_is_converted_to_text(string page, string text) => Assert.Equal(text, PageText.Read(page, "http://page.test/a/"));

    /// <summary>Tests a page that was written to crash the client.</summary>
    [Fact]
    public void A_deeply_nested_page_does_not_crash() =>
        Assert.StartsWith("top", PageText.Read("top" + string.Concat(Enumerable.Repeat("<div>", 50_000)) + "deep", "http://page.test/"));
}
