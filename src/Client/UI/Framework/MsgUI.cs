/*
 * Creates one text object below the UI root when first needed, then moves and rewrites it on each
 * ShowMsg call until HideMsg switches it off.
 */
namespace Vandor.Client;

/// <summary>Single line of text drawn over everything else.</summary>
public sealed class MsgUI : MonoSingleton<MsgUI>
{
    SceneObject mMsgUI;

    public void ShowMsg(string msg, Vector3 pos, int fontsize)
    {
        if (mMsgUI == null)
        {
            var root = SceneObject.FindAny<UIRoot>();
            if (root != null)
                mMsgUI = GUtilCore.NewPrefabGameObj(Resources.Load<SceneObject>("Prefabs/UI/MsgUI"), root.Owner);
        }
        // Without a UI root the message is dropped, and the next call tries to create the object
        // again.
        if (mMsgUI == null)
            return;
        mMsgUI.SetActive(true);
        mMsgUI.Transform.LocalPosition = pos;
        var label = GUtilCore.GetChild<Label>(mMsgUI, "txt_msg");
        if (label == null)
            return;
        (label.FontSize, label.Text) = (fontsize, msg);
    }

    public void HideMsg()
    {
        if (mMsgUI != null)
            mMsgUI.SetActive(false);
    }
}
