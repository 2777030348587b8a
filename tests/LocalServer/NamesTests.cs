/*
 * Checks with tables of examples which names are accepted, and which pairs count as the same to
 * the eye.
 */
namespace Vandor.LocalServer.Tests;

public class NamesTests
{
    /// <summary>
    /// One character is too short and eleven are too many. The escaped characters show nothing on
    /// screen, even where Unicode classes them as letters, as it does U+3164.
    /// </summary>
    [Theory]
    [InlineData("Ash", true)]
    [InlineData("서리", true)]
    [InlineData("Анна", true)]
    [InlineData("สมชาย", true)]
    [InlineData("さくら", true)]
    [InlineData("Ash2", true)]
    [InlineData("2Ash", false)]
    [InlineData("A", false)]
    [InlineData("Elevenchars", false)]
    [InlineData("As h", false)]
    [InlineData("\u3164\u3164", false)]
    [InlineData("\uFFA0\uFFA0", false)]
    [InlineData("\u17B4\u17B5", false)]
    [InlineData("\u061C\u061C", false)]
    [InlineData("Ash\u3164", false)]
    [InlineData(null, false)]
    public void NamesConsistOfVisibleLetters(string? name, bool isGood) => Assert.Equal(isGood, Names.IsGood(name));

    /// <summary>
    /// Case and look-alikes, such as l and capital I, make no difference, but an accent does.
    /// </summary>
    [Theory]
    [InlineData("Ash", "ASH", true)]
    [InlineData("Anna", "Аnnа", true)]
    [InlineData("Bill", "BiII", true)]
    [InlineData("Ash", "Ash\u061C", true)]
    [InlineData("へい", "ヘい", true)]
    [InlineData("Ash", "Äsh", false)]
    [InlineData("Anna", "Анна", false)]
    [InlineData("서리", "소리", false)]
    public void ANameThatLooksLikeAnotherCountsAsTaken(string one, string other, bool areAlike) =>
        Assert.Equal(areAlike, Names.AreAlike(one, other));
}
