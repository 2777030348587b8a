namespace Vandor.Client;

/// <summary>Position of the 3D figure in a window: the panel that clips it, and the texture inside that panel.</summary>
public sealed class UIModelTexPos
{
    public Vector2 mPannelPos,
        mPannelSize,
        mTexturePos,
        mTextureSize;

    /// <summary>Depth at which the figure's panel is drawn; 0 keeps the default.</summary>
    public int mPannelDepth;

    /// <summary>Panel of the popup that shows the figure; null when a window shows it.</summary>
    public Panel Popup { get; }

    public UIModelTexPos(Vector2 pannelPos, Vector2 pannelSize, Vector2 texturePos, Vector2 textureSize, int pannelDepth) =>
        (mPannelPos, mPannelSize, mTexturePos, mTextureSize, mPannelDepth) = (pannelPos, pannelSize, texturePos, textureSize, pannelDepth);

    /// <summary>Reads the position from the table. With a class id above 0 it reads the row for that class.</summary>
    public UIModelTexPos(string keyName, int classId)
    {
        if (GExcelTableMgr.UIModelTexPosTable.GetData(classId > 0 ? $"{keyName}_{classId}" : keyName) is not { } row)
            return;
        if (ConstUIModelTexPos.Popups.TryGetValue(keyName, out var name) && PopupUIWnd.Existing(name).Is(out var popup))
            Popup = popup.Get<Panel>();
        mPannelPos = new(row.pannelPos_X, row.pannelPos_Y);
        mPannelSize = new(row.pannelSize_X, row.pannelSize_Y);
        mTexturePos = new(row.texturePos_X, row.texturePos_Y);
        mTextureSize = new(row.textureSize_X, row.textureSize_Y);
        mPannelDepth = row.pannelDepth;
    }
}

public static class ConstUIModelTexPos
{
    public const string Key_Pos_CharUIWnd = "Pos_CharUIWnd",
        Key_Pos_InventoryUIWnd = "Pos_InventoryUIWnd",
        Key_Pos_MountBoard = "Pos_MountBoard",
        Key_Pos_PetBoard = "Pos_PetBoard",
        Key_Pos_ChangeformBoard = "Pos_ChangeformBoard",
        Key_Pos_WingBoard = "Pos_WingBoard",
        Key_Pos_CostumeBoard = "Pos_CostumeBoard",
        Key_Pos_ShopCostume = "Pos_ShopCostume",
        Key_Pos_FieldBoss = "Pos_FieldBoss",
        Key_Pos_CharRefrence = "Pos_CharRefrence",
        Key_Pos_PurchaseCollectionWing = "Pos_PurchaseCollectionWing",
        Key_Pos_PurchaseCollectionMount = "Pos_PurchaseCollectionMount",
        Key_Pos_PurchaseCollectionPet = "Pos_PurchaseCollectionPet",
        Key_Pos_PurchaseCollectionChangeform = "Pos_PurchaseCollectionChangeform",
        Key_Pos_PopupCollection = "Pos_Popup_Collection",
        Key_Pos_PetBetting = "Pos_PetBetting";

    /// <summary>Popups that show a figure, by the key of their table row.</summary>
    public static readonly Dictionary<string, string> Popups = new()
    {
        [Key_Pos_FieldBoss] = nameof(PopupFieldBoss),
        [Key_Pos_CharRefrence] = nameof(PopupCharReference),
        [Key_Pos_PurchaseCollectionWing] = "PopupPurchaseCollection",
        [Key_Pos_PurchaseCollectionMount] = "PopupPurchaseCollection",
        [Key_Pos_PurchaseCollectionPet] = "PopupPurchaseCollection",
        [Key_Pos_PurchaseCollectionChangeform] = "PopupPurchaseCollection",
        [Key_Pos_PopupCollection] = nameof(PopupCollectionInfo),
        [Key_Pos_PetBetting] = PopupPetBetting.AssetName,
    };

    public static readonly Vector3 Key_UICameraPosDefault = new(0, 0.9f, -6),
        Key_UICameraPosWing = new(0, 1.25f, -7.6f),
        Key_UIModelRotChangeform = new(0, -165, 0),
        Key_UIModelRotMount = new(0, -145, 0),
        Key_UIModelRotPet = new(0, -165, 0),
        Key_UIModelRotCharEquip = new(0, -180, 0),
        Key_UIModelRotBoss = new(0, -180, 0),
        Key_UIModelRotWing = new(0, -180, 0);
}
