/*
 * Checks that PetMgr holds one pet per id, and that a pet moves or idles according to its distance
 * from its owner. Both tests build bare pets on new scene objects and let the game run with Steps
 * before they look at a removal or a movement.
 */
namespace Vandor.Client.Tests;

public class PetTests : ClientTest
{
    static BasePet NewPet() => new SceneObject("pet").Add<BasePet>();

    [Fact]
    public void APlayerHasOnePetUntilItIsRemoved()
    {
        var (first, second) = (NewPet(), NewPet());
        Assert.True(PetMgr.instance.AddPetObject(42, first));
        Assert.Equal(42, first._objectId);
        Assert.False(PetMgr.instance.AddPetObject(42, second));
        // Id 0 is refused although no pet holds it.
        Assert.False(PetMgr.instance.AddPetObject(0, second));
        Assert.True(PetMgr.instance.GetData(42) == first);
        PetMgr.instance.RemovePetObject(42);
        Steps();
        // The variable first is never reassigned, so it equals null here only because its type
        // compares a removed object as null. The refused second pet must survive.
        Assert.True(first == null && second != null && !PetMgr.instance.IsValidData(42));
    }

    /// <summary>A pet starts to follow when its owner is 4 metres away, and stops within 2 metres.</summary>
    [Theory]
    [InlineData(3.9f, false)]
    [InlineData(4.1f, true)]
    public void APetFollowsItsOwnerAtADistance(float away, bool follows)
    {
        var pet = NewPet();
        var owner = new SceneObject("owner").Add<BaseAIEntity>();
        pet.myPetController.SetOwnerEntity(owner);
        owner.SetEntityPos(new(away, 0, 0));
        Steps(2);
        Assert.Equal(follows, pet.IsState_Move());
        owner.SetEntityPos(new(1.9f, 0, 0));
        Steps(2);
        Assert.True(pet.IsState_Idle());
    }
}
