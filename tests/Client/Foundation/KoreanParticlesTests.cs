/*
 * Checks that KoreanParticles.Fit replaces a double-form particle such as 을(를) with the form that
 * suits the preceding sound.
 */
namespace Vandor.Client.Tests;

public class KoreanParticlesTests
{
    /// <summary>
    /// A final consonant takes 을, 이 or 은, but 서울 takes 로 because it ends in ㄹ. Colour tags and
    /// quotes before the particle are skipped, and other brackets like (3/5) stay.
    /// </summary>
    [Theory]
    [InlineData("기사의 갑옷을(를) 판매할까요?", "기사의 갑옷을 판매할까요?")]
    [InlineData("철제 도끼을(를) 판매할까요?", "철제 도끼를 판매할까요?")]
    [InlineData("늙은 고스이(가) 나타났습니다!", "늙은 고스가 나타났습니다!")]
    [InlineData("[ffd27a]언덕 골렘[-]이(가) 나타났습니다!", "[ffd27a]언덕 골렘[-]이 나타났습니다!")]
    [InlineData("\"마을의 친구들\"을(를) 완성했습니다.", "\"마을의 친구들\"을 완성했습니다.")]
    [InlineData("한국어(으)로, 서울(으)로, 마을 밖(으)로", "한국어로, 서울로, 마을 밖으로")]
    [InlineData("Wanderer10은(는) Ash와 Bram은(는)", "Wanderer10은 Ash와 Bram은")]
    [InlineData("R을(를) 누르세요.", "R을 누르세요.")]
    [InlineData("Lv. 3 (3/5)", "Lv. 3 (3/5)")]
    public void ParticlesFitTheSoundBeforeThem(string written, string read) => Assert.Equal(read, KoreanParticles.Fit(written));
}
