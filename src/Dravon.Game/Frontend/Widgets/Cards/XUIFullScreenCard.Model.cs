/*
 * Loads the model for the card on show, tints it and, for a member, puts an armed character on it.
 * ShowGoodsModel and ShowMemberModel both paint the card and go through LoadModel, which releases
 * the previous model and does the rest in a callback once the prefab has loaded. Turning on the
 * camera ends either path: for goods it follows the tinting, for a member it waits for the prefab,
 * the skin and the weapon pose in turn. BindModel has to run before any of this.
 */
namespace Dravon;

// The goods or the armed member in the card's window. Their camera stays off until all is in its place.
public sealed partial class XUIFullScreenCard
{
    const int SquadPrefixLength = 5;

    static readonly Colour MemberGlow = Colour.FromBytes(81, 149, 162);

    readonly XUIObjectLoader objectLoader = new();
    CharacterViewer? characterViewer;
    MaterialColorTintMessage? attackTintSystem;
    Camera? cardCamera;
    SceneObject? goModelRoot, goModel;

    /// <summary>How the tunables want a member shown. Of two entries for one card the last counts.</summary>
    public static (int Pose, float Scale, float Rotation) PoseOf(string friendlyID, MetaConsts tunables)
    {
        // For an id such as abcde12_3 the stem is abcde12 and the number 12. A stem without a
        // number after its first five characters gets pose 1, full scale and no rotation.
        var stem = friendlyID.Split('_')[0];
        if (stem.Length <= SquadPrefixLength || !int.TryParse(stem[SquadPrefixLength..], out var number))
            return (1, 1, 0);

        // A number that is in several lists takes the first match in the order 0, 1, 2.
        var pose = tunables.SquadFullCard_ForcePose0.Contains(number) ? 0
            : tunables.SquadFullCard_ForcePose1.Contains(number) ? 1
            : tunables.SquadFullCard_ForcePose2.Contains(number) ? 2
            : 1;
        return (
            pose, (ValueIn(tunables.SquadFullCard_ForceReducedScale) ?? 100) / 100f,
            ValueIn(tunables.SquadFullCard_ForceRotation) ?? 0);

        // Pairs lie flat in one array, card number before value: 12, 80, 12, 90 gives card 12 the
        // value 90, as a scale 0.9. A single number left over at the end matches no pair. Without
        // an entry the result is null, which becomes 100 or 0 above.
        int? ValueIn(int[] pairs) => pairs.Chunk(2).LastOrDefault(pair => pair is [var card, _] && card == number)?[1];
    }

    void BindModel(SceneObject dialog, SceneObject card)
    {
        goModelRoot = card.Need("CardContent");
        attackTintSystem = card.Below<MaterialColorTintMessage>();
        characterViewer = dialog.Need<CharacterViewer>("CharacterViewer");
        cardCamera = dialog.Need<Camera>("Camera: CardCam");
        var eye = cardCamera.Transform;
        eye.Position = eye.Position with { Z = -1000 * UIManager.DefinitionScalar - 100 };
        cardCamera.Enabled = false;
    }

    void ShowGoodsModel(CommodityCardDefinition goods)
    {
        var colour = goods.ExtractColour();
        Paint(plate: colour, glow: colour);
        LoadModel(goods.CardModel, tint => tint.SetElement(colour), _ => EnableCamera());
    }

    void ShowMemberModel(MetaCard card, SquadCardDefinition step, DamageElement element)
    {
        MenuMode_Helpers.GetDamageSpriteAndColour(element, out _, out var colour);
        Paint(plate: colour, MemberGlow, element);

        var grip = WeaponDatabase.GetWeaponByID(card.Weapon)?.GetWeaponAnimIndex() ?? 0;
        // A step without a model of its own borrows that of its base. If neither has one,
        // LoadModel turns the camera on but never calls back, so no character is set.
        var stage = string.IsNullOrEmpty(step.CardModel) ? step.Base?.CardModel : step.CardModel;
        // Grip 0, which also stands for a weapon that was not found, ends the name in _Shoulder;
        // grip 2 ends it in _2Handed.
        var path = string.IsNullOrEmpty(stage) ? null : grip == 0 ? $"{stage}_Shoulder" : $"{stage}_{(int)grip}Handed";
        LoadModel(path, tint => tint.SetElement(element), model =>
        {
            if (characterViewer == null)
                return;

            characterViewer.StagePosition = model.Need("Character");
            characterViewer.SetSkin(step.SkinID, $"skinColour{element}", card.Weapon, shown =>
            {
                if (shown)
                    Pose(characterViewer, grip, card.FID);
            });
        });
    }

    void Pose(CharacterViewer viewer, float grip, string friendlyID)
    {
        var (pose, scale, rotation) = PoseOf(friendlyID, MetaConstsManager.MetaConsts);
        // The camera is handed over as the callback of the pose, so that the member is not seen
        // before taking it.
        viewer.SetWeaponPose(grip, pose, EnableCamera);
        viewer.SetSkinScale(new(scale));
        viewer.SetSkinRotation(new(0, rotation, 0));
    }

    void Paint(Colour plate, Colour glow, DamageElement element = DamageElement.Undefined)
    {
        Part<UIImage>("Image: Element").ShowElement(element);
        Part<UIImage>("CardOutlineGlowFlames").Host.Active = false;
        Part<UIImage>("CardOutlineGlowShortFlames").Host.Active = false;
        Part<UIBorder>("Border: Main").Colour = plate;
        Part<UIImage>("CardOutlineGlow").TintColour = glow;
        Part<UIImage>("CardFill_02").TintColour = glow;
    }

    void LoadModel(string? path, Action<MaterialColorTintMessage> tint, Action<SceneObject> onLoaded)
    {
        // Populate can show a new card without clearing the last one, so the old model has to go
        // here. This also turns the camera off until the new one is ready.
        ReleaseModel();
        if (string.IsNullOrEmpty(path))
        {
            EnableCamera();
            return;
        }

        objectLoader.LoadFromPath($"{path}.prefab", asset =>
        {
            if (Helper.InstanceAsset(goModelRoot, asset).Alive is not { } model)
                return;

            goModel = model;
            // The links come before the layer and the tint, so that anything they add below the
            // model is covered by both.
            foreach (var link in model.AllBelow<PrefabLink>())
                link.Initialise();

            model.SetLayer((int)Layers.User_BlueScreen, below: true);
            if (attackTintSystem != null)
            {
                // The model has only now come in below the card, so the list has to be refreshed
                // before a colour is set and applied.
                attackTintSystem.RefreshSwapList();
                tint(attackTintSystem);
                attackTintSystem.ApplyColours();
            }

            onLoaded(model);
        });
    }

    void EnableCamera() => cardCamera.Alive?.Enabled = true;

    void ReleaseModel()
    {
        cardCamera.Alive?.Enabled = false;
        if (characterViewer != null)
        {
            // Skins are pooled, and the next user expects one as it was made.
            characterViewer.SetSkinScale(Vector3.One);
            characterViewer.SetSkinRotation(Vector3.Zero);
            characterViewer.Release();
        }

        goModel.Alive?.Active = false;
        EngineObject.Destroy(goModel);
        goModel = null;
        objectLoader.CleanUp();
    }
}
