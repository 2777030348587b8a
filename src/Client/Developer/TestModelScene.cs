/*
 * Loads the tables with networking off, then sets up the demo Slayer if the scene has both a model
 * and a DemoCharUI. Independently, TestModelStates watches the figure's animator and lists its
 * states as buttons.
 */
namespace Vandor.Client;

/// <summary>Test scene with a single model: ./play --scene TestModelScene</summary>
public sealed class TestModelScene : Component
{
    DemoCharUI mDemoCharUI;
    ModelObjEx mCharModel;

    protected override void OnCreated()
    {
        Globals.NetworkMode = false;
        GExcelTableMgr.LoadAllDataTableImmediately();
    }

    protected override void OnStarted()
    {
        (mCharModel, mDemoCharUI) = (SceneObject.FindAny<ModelObjEx>(), SceneObject.FindAny<DemoCharUI>());
        if (mCharModel != null && mDemoCharUI != null)
            mDemoCharUI.SetDemoSlayer();
    }
}

/// <summary>List of the model's animation states. A click plays one.</summary>
public sealed class TestModelStates : Component
{
    public UIScrollViewRecycle list;
    public DemoCharUI figure;
    AnimationSet _shown;

    protected override void OnUpdate()
    {
        var animator = figure.GetInChildren<Animator>();
        // The figure may have no animator yet, so this is checked in each frame. Comparing the
        // sets avoids rebuilding the rows until a different set appears.
        if (animator == null || animator.Set == _shown)
            return;
        _shown = animator.Set;
        // Lists only the states of the first layer.
        list.Show(
            _shown.Layers[0].States,
            (row, state) =>
            {
                GUtil.SetUILabelText(row, "txt", state.Name);
                GUtil.SetUIButtonOnClickEvent(row.Get<Button>(), () => figure.Play(state.Name, 0.1f));
            }
        );
    }
}
