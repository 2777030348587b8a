namespace Vandor.Client;

/// <summary>Amount of a currency. The currency type is its item id.</summary>
public readonly record struct CurrencyValue(int mCurrencyType, int mValue);

/// <summary>Widget that shows a price: the currency's icon and a number.</summary>
public sealed class CurrencyValue_slot : Component
{
    Sprite mSprIcon;
    Label mTxtValue;
    Color? _usual;

    /// <summary>Shows a price that the player has to pay, in red if he can't afford it. In the shop, gold Tolens can replace blue
    /// ones.</summary>
    public void SetPrice(int currency, long price, bool isShop = false)
    {
        SetData(new(currency, (int)Math.Min(int.MaxValue, price)));
        _usual ??= mTxtValue.Color;
        mTxtValue.Color = GetCurrency(currency, isShop) >= price ? _usual.Value : COLOR_RED;
    }

    public void SetData(CurrencyValue currencyValue)
    {
        if (mSprIcon == null)
            (mSprIcon, mTxtValue) = (Get<Sprite>(), GUtilCore.GetChild<Label>(Owner, "txt_value"));
        GUtil.SetUICurrencyIcon(mSprIcon, currencyValue.mCurrencyType);
        GUtil.SetUILabelText(mTxtValue, ConstShop.GetPriceText(currencyValue.mValue));
    }
}
