/*
 * Looks up and updates the orbs in the character's own list, searching it from the start on each
 * call.
 */
#nullable enable
namespace Vandor.Client;

/// <summary>Access to the hero's orbs. Colour and slot number identify an orb.</summary>
public static class ConstGem
{
    /// <summary>
    /// Hands out the live list, so UpdateOrb changes the character through it.
    /// </summary>
    public static List<ORB_INFO> GetCurrentOrbList() => GetMyCharInfo()._orbList;

    public static ORB_INFO? GetOrbInfoByType(ORB_INFO.ORB_TYPE orbType, int slot) =>
        GetCurrentOrbList().Find(orb => orb.orb_type == orbType && orb.slot == slot);

    public static List<ORB_INFO> GetOrbListByType(ORB_INFO.ORB_TYPE orbType) => GetCurrentOrbList().FindAll(orb => orb.orb_type == orbType);

    public static int GetOrbInfoCountByType(ORB_INFO.ORB_TYPE orbType) => GetCurrentOrbList().Count(orb => orb.orb_type == orbType);

    public static bool IsHaveOrb(ORB_INFO.ORB_TYPE orbType, int slot) => GetOrbInfoByType(orbType, slot) != null;

    public static void UpdateOrb(ORB_INFO orbInfo)
    {
        // An orb already in the slot keeps its object and takes over only the item id. For a free
        // slot the given object itself is stored, so later changes to it show in the list. This
        // keeps one orb for each colour and slot.
        if (GetOrbInfoByType(orbInfo.orb_type, orbInfo.slot) is { } held)
            held.item_id = orbInfo.item_id;
        else
            GetCurrentOrbList().Add(orbInfo);
    }
}
