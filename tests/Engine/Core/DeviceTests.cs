/*
 * Checks that Device.PlaceOf splits a locale name into language and country, with US where no
 * country is given and en for "C" or an empty name.
 */
namespace Vandor.Engine.Tests;

public class DeviceTests
{
    [Theory]
    [
        InlineData("ko_KR.UTF-8", "ko", "KR"),
        InlineData("ca_ES@valencia", "ca", "ES"),
        InlineData("zh-Hans-CN", "zh", "CN"),
        InlineData("sv", "sv", "US"),
        InlineData("C.UTF-8", "en", "US"),
        InlineData("", "en", "US")
    ]
    public void The_systems_setting_names_language_and_country(string locale, string language, string country) =>
        Assert.Equal((language, country), Device.PlaceOf(locale));
}
