/*
 * Draws one row of the reputation list in one of two forms, a region heading or a zone with its
 * reputation bar. SetRegion picks the form and fills it, and ShowText turns the hero's reputation
 * into a tier, a number and a bar length. The row doesn't unfold anything itself: a click on a
 * region is passed to the CharReputation controller.
 */
namespace Vandor.Client;

/// <summary>List row of the reputation page: a region that unfolds, or the hero's reputation in one of its zones.</summary>
public sealed class RegionScrollItem : Component
{
    const int mMax = 1000;

    /// <summary>
    /// Must stay in ascending order, since the first tier whose Most isn't below the reputation is
    /// taken: 100 is in the first tier, 101 in the second and 1000 in the last. The int.MaxValue
    /// entry makes sure that a tier is found.
    /// </summary>
    static readonly (int Most, string Key, Color Color)[] Tiers =
    [
        (100, "Reputation_Neurtal", Color.FromBytes(255, 193, 0)),
        (300, "Reputation_Friendly", Color.FromBytes(112, 243, 141)),
        (500, "Reputation_Honored", Color.FromBytes(1, 200, 255)),
        (999, "Reputation_Revered", Color.FromBytes(204, 42, 245)),
        (int.MaxValue, "Reputation_Exalted", Color.FromBytes(216, 5, 4)),
    ];

    public SceneObject category,
        zone;
    public Label txt_region,
        txt_zone,
        mTxtReputation,
        mTxtQuality;
    public Sprite mSprFold,
        spr_zone,
        mSlider;

    CharReputation mController;

    public int _regionId { get; private set; }
    public bool _isCategory { get; private set; }

    public void SetRegion(CharReputation controller, int regionId, int zoneId, string name, bool bCategory, bool bUnFold)
    {
        (mController, _regionId, _isCategory) = (controller, regionId, bCategory);
        category.SetActive(bCategory);
        zone.SetActive(!bCategory);
        Get<Button>().NormalSprite = bCategory && bUnFold ? "row_on" : "row";
        (bCategory ? txt_region : txt_zone).Text = name;
        mSprFold.FlipY = !bUnFold;
        // zoneId matters for zone rows alone; a region row ignores it.
        if (!bCategory && GExcelTableMgr.ZoneTable.GetData(zoneId) is { } row)
        {
            GUtil.SetUISpriteAtlasSpr(spr_zone, row.IconAtlas, row.IconSprite);
            ShowText(GetMyCharInfo().GetReputation(zoneId));
        }
    }

    void ShowText(int reputation)
    {
        var tier = reputation < 0 ? Tiers[0] : Array.Find(Tiers, tier => reputation <= tier.Most);
        (mTxtQuality.Text, mTxtQuality.Color, mSlider.Color) = (GetLanguageText(tier.Key), tier.Color, tier.Color);
        mTxtReputation.Text = $"{GUtilCore.NumberToCommaText(reputation)} / {GUtilCore.NumberToCommaText(mMax)}";
        // The cast avoids integer division, which would give 0 for anything below 1000. A
        // reputation of 1500 fills the bar, while the text still shows the full number.
        mSlider.Fill = Math.Clamp(reputation / (float)mMax, 0, 1);
    }

    [Callable]
    public void OnClick()
    {
        if (_isCategory)
            mController.Refresh_UnFlod(this);
    }
}
