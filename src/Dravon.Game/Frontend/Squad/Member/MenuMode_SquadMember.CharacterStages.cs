namespace Dravon;

public partial class MenuMode_SquadMember
{
    /// <summary>
    /// Three stages side by side: the previous member, the current one and the next. Only these three and what they
    /// fire are in memory; a swipe hands the far viewer round to the other side.
    /// </summary>
    /// <remarks>Whoever asks for a load runs it, and stops it when the visit ends.</remarks>
    protected sealed class CharacterStages
    {
        const int Slots = 3, CentreSlot = 1;
        const float TargetMarkerSpeed = 4, TargetMarkerRadius = 2;
        const float CentreX = 0.14f, CharacterSpacing = 3.5f, TestFireSpacing = 10;

        /// <summary>
        /// For <see cref="characterLoading"/>: the first counts down, the second holds until a member shows.
        /// </summary>
        const float SettleSeconds = 0.1f, UntilShown = 999;

        readonly CharacterViewer[] characterViewer = new CharacterViewer[Slots];
        readonly SceneObject[] characterStages = new SceneObject[Slots];
        readonly Transform[] characterShadow = new Transform[Slots];
        readonly Transform gymBench, targetMarkerRoot;
        readonly SceneObject promotionScene;

        /// <summary>Who holds the weight.</summary>
        CharacterViewer? lifter;

        int characterIsShowing;
        float characterLoading;
        bool projectilesLoaded = true;

        /// <summary>The slot of a member who is being promoted, or -1.</summary>
        int showingPromotion = -1;

        /// <summary>Cards swiped by that the stages have not followed yet; above 0 towards the next.</summary>
        int swipeBasePosition;

        /// <summary>In stages.</summary>
        float stageOffsetSmooth;

        float targetMarkerTime;

        public CharacterStages(SceneObject scene)
        {
            for (var slot = 0; slot < Slots; slot++)
            {
                characterViewer[slot] = scene.Need<CharacterViewer>($"CharacterViewer{slot}");
                characterStages[slot] = characterViewer[slot].StagePosition!;
                characterShadow[slot] = scene.Need($"Shadow{slot}").Transform;
            }

            gymBench = scene.Need("GYM_Bench").Transform;
            promotionScene = scene.Need("PromotionScene");
            targetMarkerRoot = scene.Need("TargetMarkers").Transform;
        }

        public CharacterViewer Current => characterViewer[CentreSlot];

        public bool IsSwiping => swipeBasePosition != 0;

        /// <summary>A member is on its way, or has come just now.</summary>
        public bool IsLoading => characterLoading > 0;

        public bool AllStand => characterIsShowing >= (SquadCardList.Count > 1 ? Slots : SquadCardList.Count);

        public bool CurrentStands => characterIsShowing > 0 && Current.GetPoseIsActive();

        public bool CurrentIsPromoting => showingPromotion == CentreSlot;

        /// <summary>During a swipe, the card that is coming.</summary>
        public int ShownSquadIdx => Neighbour(swipeBasePosition);

        public void Reset()
        {
            (characterIsShowing, characterLoading, showingPromotion) = (0, 0, -1);
            ResetSwipe();
        }

        public void Clear()
        {
            for (var slot = 0; slot < Slots; slot++)
                Vacate(slot);
        }

        /// <param name="way">1 for the next card, -1 for the previous.</param>
        public void Swipe(int way) => swipeBasePosition += way;

        public void ResetSwipe() => (swipeBasePosition, stageOffsetSmooth) = (0, 0);

        /// <summary>Nobody stands at the bench until a member is posed again.</summary>
        public void EndPromotion() => showingPromotion = -1;

        /// <summary>Fills the stages, the current one first.</summary>
        /// <param name="refreshModel">False only poses the members anew.</param>
        public Steps Fill(bool refreshModel)
        {
            characterIsShowing = 0;
            return LoadFirstCharacters_Async(refreshModel);
        }

        public void PoseCurrent() => ShowCharacter(CentreSlot, CurrSquadIdx, refreshModel: false);

        /// <summary>Moves on by one card towards the one that was swiped to.</summary>
        /// <returns>The load of the member who is now the far neighbour.</returns>
        public Steps FollowSwipe()
        {
            var way = Math.Sign(swipeBasePosition);
            var (near, far) = (CentreSlot - way, CentreSlot + way);
            Vacate(near);
            (characterViewer[near], characterViewer[CentreSlot], characterViewer[far]) =
                (characterViewer[CentreSlot], characterViewer[far], characterViewer[near]);
            for (var slot = 0; slot < Slots; slot++)
                characterViewer[slot].StagePosition = characterStages[slot];

            (stageOffsetSmooth, swipeBasePosition) = (stageOffsetSmooth - way, swipeBasePosition - way);
            CurrSquadIdx = Neighbour(way);
            showingPromotion = showingPromotion < 0 || showingPromotion == near ? -1 : showingPromotion - way;

            // One promotion runs at a time, but with two cards it stands on both sides, and it may have ended out there.
            if (CardAt(CurrSquadIdx) is { } card)
                Pose(Current, card);

            if (way > 0)
                characterLoading = UntilShown;

            return StreamIn(far);
        }

        /// <param name="dragged">By how many stages the finger holds them off their places.</param>
        /// <param name="firing">The neighbours keep out of the picture.</param>
        public void UpdateStagePosition(float dragged, bool firing)
        {
            var spacing = firing ? TestFireSpacing : CharacterSpacing;
            stageOffsetSmooth += (swipeBasePosition + dragged - stageOffsetSmooth) * MathF.Min(5 * Clock.Delta, 0.5f);
            for (var slot = 0; slot < Slots; slot++)
            {
                var (stage, x) = (characterStages[slot].Transform, CentreX - spacing * (slot - stageOffsetSmooth - 1));
                stage.Position = stage.Position with { X = x };
                characterShadow[slot].Position = characterShadow[slot].Position with { X = x };
                characterShadow[slot].Host.Active = characterViewer[slot].EnemyInstance() != null;
                characterViewer[slot].RefreshPosition();
            }

            SetWeightAndBench();
            UpdateTargetMarkers();
            if (characterLoading is > 0 and < 1)
                characterLoading -= Clock.Delta;
        }

        /// <param name="speed">In degrees a second.</param>
        public void TurnCurrent(float speed) => Current.SetSkinRotation(
            CurrentIsPromoting ? Vector3.Zero : Current.GetSkinRotation() - Vector3.UnitY * speed * Clock.Delta);

        public void FaceCurrentForward() => FaceForward(Current, rate: 3);

        public void FaceNeighboursForward()
        {
            FaceForward(characterViewer[CentreSlot - 1], rate: 2);
            FaceForward(characterViewer[CentreSlot + 1], rate: 2);
        }

        /// <summary>Replaces the projectiles in memory. The pools of those that stay are kept.</summary>
        public Steps LoadProjectilesAsync(params string?[] weaponIDs)
        {
            while (!projectilesLoaded)
                yield return Wait.Frame;

            var before = ProjectileTemplates();
            projectilesLoaded = false;
            try
            {
                yield return Wait.For(Current.LoadProjectiles([.. weaponIDs.OfType<string>()]));
            }
            finally
            {
                projectilesLoaded = true;
            }

            foreach (var template in before.Except(ProjectileTemplates()))
                SceneManager.ObjectPools!.EmptyPool(template, remove: true);

            static List<SceneObject> ProjectileTemplates() =>
                ProjectileManager.Instance.ProjectileAssets?.AssetRefArray
                    .Select(asset => asset.Asset).OfType<SceneObject>().ToList() ?? [];
        }

        static void FaceForward(CharacterViewer viewer, float rate) =>
            viewer.SetSkinRotation(
                Vector3.UnitY * Maths.DeltaAngle(0, viewer.GetSkinRotation().Y) * (1 - rate * Clock.Delta));

        Steps LoadFirstCharacters_Async(bool refreshModel)
        {
            if (SquadCardList.Count == 0)
                yield break;

            yield return Packaged.Room;
            if (refreshModel)
                yield return Wait.For(LoadProjectiles());

            foreach (var slot in SquadCardList.Count > 1 ? (int[])[CentreSlot, 0, 2] : [CentreSlot])
            {
                yield return Packaged.Room;
                var shown = characterIsShowing;
                ShowCharacter(slot, Neighbour(slot - CentreSlot), refreshModel);
                while (characterIsShowing == shown)
                    yield return Wait.EndOfFrame;
            }
        }

        Steps LoadProjectiles() => LoadProjectilesAsync(
            CardAt(CurrSquadIdx)?.Weapon, CardAt(Neighbour(1))?.Weapon, CardAt(Neighbour(-1))?.Weapon);

        Steps StreamIn(int slot)
        {
            var (viewer, squadIdx) = (characterViewer[slot], Neighbour(slot - CentreSlot));
            yield return Wait.For(LoadProjectiles());
            ShowCharacter(Array.IndexOf(characterViewer, viewer), squadIdx, refreshModel: true);
        }

        void ShowCharacter(int slot, int squadIdx, bool refreshModel)
        {
            var (viewer, card) = (characterViewer[slot], CardAt(squadIdx));
            if (refreshModel)
                Vacate(slot);

            if (card != null && refreshModel)
                viewer.SpawnCharacter(card, $"viewer{slot}", loadProjectiles: false, _ => Shown());
            else
                Shown();

            void Shown()
            {
                if (card != null)
                    Pose(viewer, card);

                (characterIsShowing, characterLoading) = (characterIsShowing + 1, SettleSeconds);
            }
        }

        void Vacate(int slot)
        {
            if (lifter == characterViewer[slot])
                HandWeightTo(null);

            characterViewer[slot].Alive?.Release();
        }

        void Pose(CharacterViewer viewer, MetaCard card)
        {
            var (slot, promoting) = (Array.IndexOf(characterViewer, viewer), card.UnderConstruction());
            if (promoting || showingPromotion == slot)
                showingPromotion = promoting ? slot : -1;

            viewer.SetWeaponPose(GripOf(card), random: 0, callback: null, evo: promoting);
        }

        void SetWeightAndBench()
        {
            promotionScene.Active = showingPromotion >= 0;
            var trainee = showingPromotion >= 0 ? characterViewer[showingPromotion] : null;
            if (trainee != lifter)
                HandWeightTo(trainee.Alive?.EnemyInstance() != null ? trainee : null);

            if (showingPromotion >= 0)
                gymBench.Position = characterStages[showingPromotion].Transform.Position;
        }

        /// <summary>What a test fire aims at sways from side to side.</summary>
        void UpdateTargetMarkers()
        {
            targetMarkerRoot.LocalPosition = Vector3.UnitX * MathF.Sin(targetMarkerTime) * TargetMarkerRadius;
            targetMarkerTime = (targetMarkerTime + Clock.Delta * TargetMarkerSpeed) % MathF.Tau;
        }

        void HandWeightTo(CharacterViewer? viewer)
        {
            lifter.Alive?.RemoveWeight();
            (lifter = viewer).Alive?.AttachWeight();
        }
    }
}
