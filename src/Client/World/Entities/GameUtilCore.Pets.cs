/*
 * Builds a pet's scene object from its table row and hands it to the player; each successful call
 * instantiates a new object instead of drawing from a pool.
 */
namespace Vandor.Client;

public partial class GameUtilCore
{
    const string PetBundle = "ent_pet";

    public static SceneObject CreatePet(BasePlayer player, ITEM_INFO itemInfo, int entityId, long ownerObjectId)
    {
        if (GExcelTableMgr.EntityTable.TryGetData(entityId) is not { } row)
        {
            GLog.LogError("EntityTable is not entityId : " + entityId);
            return null;
        }
        // A prefab that fails to load becomes null here, so the one check below covers both a
        // failed load and a failed instantiation.
        var made = !Resources.Load<SceneObject>(PetBundle, GUtilCore.AssetPathNameOnly(row.Prefab)).Is(out var template)
            ? null
            : GUtilCore.SafeInstantiate(template);
        if (made == null)
        {
            GUtilCore.Err_FuncDesc(nameof(CreatePet), entityId, ownerObjectId);
            return null;
        }
        made.SetActive(true);
        made.GetOrAdd<BasePet>();
        player.SetPetEntity(made, itemInfo, entityId);
        return made;
    }
}
