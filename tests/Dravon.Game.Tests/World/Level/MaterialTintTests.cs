/*
 * Checks the components that tint, flash, swap or animate materials on models in a running loop.
 * Nearly all tests read the result through PaintOf, which takes the shared material of the first
 * renderer, so a component that changes the wrong material is caught. Flashes and pulses depend on
 * time, hence the exact numbers of steps between the checks. The last test sums the offsets of a
 * blend controller and has nothing to do with materials.
 */
namespace Dravon.Game.Tests;

public sealed class MaterialTintTests : CoreTest
{
    static SceneObject Hut() => Packaged.Load<SceneObject>("Assets/World/Buildings/guard_wave_a.prefab")!.Copy();

    /// <summary>
    /// Reads the shared material, since reading must not itself make a copy and hide what the
    /// component did.
    /// </summary>
    static Material PaintOf(SceneObject hut) => hut.Below<Renderer>()!.SharedMaterial!;

    [Fact]
    public void An_element_tints_one_building_and_a_free_colour_survives_being_applied_again()
    {
        var (hut, other) = (Hut(), Hut());
        var (message, swap) = (hut.Get<MaterialColorTintMessage>()!, hut.Below<MaterialColorTintSwap>()!);

        message.SetElement("PURPLE");
        // Neither the undefined element nor the lower-case name may change the purple set before.
        message.SetElement(DamageElement.Undefined);
        message.SetElement("red");
        Assert.Equal(swap.Purple, PaintOf(hut).GetColour("_TintColor"));
        // The second hut comes from the same prefab and keeps its blue, so the tint was not
        // written into a material they share.
        Assert.Equal(swap.Blue, PaintOf(other).GetColour("_TintColor"));

        message.SetElement(Colour.Magenta);
        // Applying again must keep the free colour and not go back to the last element.
        message.ApplyColours();
        Assert.Equal(Colour.Magenta, PaintOf(hut).GetColour("_TintColor"));

        Assert.Equal("GREEN", swap.SetColourFromStringAttribute("buffFlakGreen:20"));
        // An attribute without a colour in its name gives an empty string and leaves the green
        // from the line before in place.
        Assert.Equal("", swap.SetColourFromStringAttribute("buffHealth:20"));
        Assert.Equal(swap.Green, PaintOf(hut).GetColour("_TintColor"));
    }

    [Fact]
    public void A_second_hit_neither_prolongs_nor_recolours_a_flash()
    {
        var hut = Hut();
        var tint = hut.Add<TintChildMaterials>();

        tint.FlashMe(Colour.White);
        Loop.Step(3);
        // The second hit comes at step 3. At step 7 the flash is still on and white, and at step
        // 10 it is over; had the red hit started it again, it would still be lit then.
        tint.FlashMe(Colour.Red);
        Loop.Step(4);
        Assert.True(PaintOf(hut).HasKeyword("FLASH_ON"));
        Assert.Equal(Colour.White, PaintOf(hut).GetColour("_FlashColor"));

        Loop.Step(3);
        Assert.False(PaintOf(hut).HasKeyword("FLASH_ON"));
    }

    [Fact]
    public void A_model_that_looks_for_its_materials_again_in_a_flash_does_not_stay_lit()
    {
        var hut = Hut();
        var tint = hut.Add<TintChildMaterials>();

        tint.FlashMe(Colour.White);
        // The search happens while the material is lit, so the lit state must not be taken for the
        // normal one.
        tint.UpdateChildMaterials();
        Loop.Step(seconds: 0.2f);

        Assert.False(PaintOf(hut).HasKeyword("FLASH_ON"));
    }

    [Fact]
    public void A_figure_that_leaves_in_a_flash_comes_back_in_its_own_colours()
    {
        var hut = Hut();
        hut.Add<TintChildMaterials>().FlashMe(Colour.White);
        Loop.Step();

        // The model is switched off before the flash can run out. It is checked right after it
        // returns, without a step, so it may not be lit even for one frame.
        hut.Active = false;
        Loop.Step();
        hut.Active = true;

        Assert.False(PaintOf(hut).HasKeyword("FLASH_ON"));
    }

    [Fact]
    public void A_swap_changes_only_its_own_materials_and_knows_a_default()
    {
        var hut = Hut();
        var (plain, red) = (PaintOf(hut), new Material(PaintOf(hut)) { Name = "Red" });
        var other = Child(hut, "Other").Add<MeshRenderer>();
        other.SharedMaterial = new Material(plain) { Name = "Other" };
        var swap = hut.Add<MaterialSwap>();
        // The list is filled through the member table, in the way authored content fills it.
        MemberTable.Find(typeof(MaterialSwap), "swapMaterials", MemberUse.Authored)!.Set(
            swap, (List<MaterialKeyValuePair>)
            [new() { Key = "RED", Value = red }, new() { Key = "DEFAULT", Value = plain }]);

        swap.SwapMaterials("RED");
        Assert.Equal(("Red", "Other"), (PaintOf(hut).Name, other.SharedMaterial!.Name));
        // A key that is not in the list falls back to the DEFAULT entry, which is the original
        // material itself.
        swap.SwapMaterials("MAUVE");
        Assert.Same(plain, PaintOf(hut));
    }

    [Theory]
    [InlineData(typeof(CloneMaterialForTimeline))]
    [InlineData(typeof(MakeMaterialUnique))]
    [InlineData(typeof(MateralAnimate_ScreenFire))]
    [InlineData(typeof(MaterialAlphaFade))]
    [InlineData(typeof(SharedMaterialAnimator))]
    [InlineData(typeof(TintRandomize))]
    [InlineData(typeof(UV_SpeedIncrease))]
    public void An_effect_works_on_a_copy_of_its_material_which_goes_with_it(Type effect)
    {
        var asset = Packaged.Load<Material>("Assets/World/Effects/Materials/FX_Ring.mat")!;
        // The effect is added to a template and runs on a copy of it, which starts out with the
        // packaged material. Changing that material would alter every model using it.
        var template = SceneObject.NewTemplate("Ring");
        template.Add<MeshRenderer>().SharedMaterial = asset;
        template.Add(effect);

        var ring = template.Copy();
        Loop.Step(2);
        var copy = PaintOf(ring);
        Assert.NotSame(asset, copy);

        EngineObject.Destroy(ring);
        Loop.Step(2);
        // The variable still holds its reference; comparing it with null tells whether the engine
        // object was destroyed. The copy must be gone with its ring and the asset must remain.
        Assert.True(copy == null && asset != null);
        Assert.Empty(Logged.Problems);
    }

    [Fact]
    public void A_target_pulses_until_the_player_hurts_anything()
    {
        var target = Hut();
        var tint = target.Add<TintChildMaterials>();
        Loop.Step(200); // the way there does not count
        tint.IsActiveTarget = true;
        // After 170 steps as target there is no pulse yet, although 370 have passed in all, so the
        // wait starts when the target becomes active.
        Loop.Step(170);
        Assert.False(PaintOf(target).HasKeyword("FLASH_ON"));
        // This flash is on another model and must not start the wait again: 25 steps later the
        // target pulses.
        Hut().Add<TintChildMaterials>().FlashMe(Colour.White); // the member himself is hit
        Loop.Step(25);
        Assert.True(PaintOf(target).HasKeyword("FLASH_ON"));

        // A guard of a building farther on is in sight, but nobody can hit him yet.
        target.Add<AIBrain>().OwnerBuilding = Hut().Add<BuildingController>();
        Loop.Step();
        Assert.False(PaintOf(target).HasKeyword("FLASH_ON"));
        EngineObject.Destroy(target.Get<AIBrain>());
        // The second step gives the destroyed component time to go before the pulse is expected
        // back.
        Loop.Step(2);
        Assert.True(PaintOf(target).HasKeyword("FLASH_ON"));

        // A static call, so it ends the highlighting without being told which target is lit.
        TintChildMaterials.ResetHighlighting();
        Loop.Step();
        Assert.False(PaintOf(target).HasKeyword("FLASH_ON"));
    }

    [Fact]
    public void Offsets_are_handed_out_in_full()
    {
        var blender = new OffsetBlendController();
        blender.Add(Vector3.Up, 2, default, 0.5f, EasingFunctions.EaseType.CubicEaseOut);
        // A duration of zero has to be handed out whole in the first update, without a division by
        // it. The other offset is spread over half a second.
        blender.Add(Vector3.Right, 1, default, 0, EasingFunctions.EaseType.Linear);

        var (moved, turned) = (Vector3.Zero, 0f);
        while (blender.IsBlending())
        {
            Loop.Step();
            blender.Update(out var position, out var rotation);
            (moved, turned) = (moved + position, turned + rotation);
            // Update yields only what is new since the last call, so the sums grow. X is complete
            // after the first pass and must not be handed out again.
            Assert.Equal(1, moved.X);
        }

        Assert.Equal(1, moved.Y, 0.001f);
        // The two turns of 2 and 1 add up to 3; the tolerance is for the many small parts of the
        // eased one.
        Assert.Equal(3, turned, 0.001f);
    }
}
