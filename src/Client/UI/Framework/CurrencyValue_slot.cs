namespace Vandor.Client;

/// <summary>An amount of a currency, which is the number of its item.</summary>
public readonly record struct CurrencyValue(int mCurrencyType, int mValue);

/// <summary>A price, as the currency's picture and a number.</summary>
public sealed class CurrencyValue_slot : Component
{
    Sprite mSprIcon;
    Label mTxtValue;
    Color? _usual;

    /// <summary>What I am to pay: red when I can't.</summary>
    public void SetPrice(int currency, long price)
    {
        SetData(new(currency, (int)Math.Min(int.MaxValue, price)));
        _usual ??= mTxtValue.Color;
        mTxtValue.Color = GetCurrency(currency, false) >= price ? _usual.Value : COLOR_RED;
    }

    public void SetData(CurrencyValue currencyValue)
    {
        if (mSprIcon == null)
            (mSprIcon, mTxtValue) = (Get<Sprite>(), GUtilCore.GetChild<Label>(Owner, "txt_value"));
        GUtil.SetUICurrencyIcon(mSprIcon, currencyValue.mCurrencyType);
        GUtil.SetUILabelText(mTxtValue, ConstShop.GetPriceText(currencyValue.mValue));
    }
}
