/*
 * Declares the assistant's end of the port that the application publishes as g_pAssistant. Callers
 * reach these overrides through that pointer, and the class adds no fields, so the state behind
 * the answers lies elsewhere.
 */
#pragma once

#include "assistant/nav/PathPort.h"

/// All that the core, the scene and the game ask of the assistant or tell it.
struct AutoPlayPort : PathPort {
    void SetCharacterProfile(std::string_view path, std::string_view name) override;
    void SaveSettings() override;
    void StartAuto() override;
    void StopAuto() override;
    void Update(float seconds) override;
    void OnWorldLeave() override;

    bool IsRunning() const override;
    // This follows the core's session epoch and is no count of settings changes.
    int StateRevision() const override;
    int FightMode() const override;
    // Answers the first of the two right-hand skills in the settings.
    int RightHandSkill() const override;
    std::optional<AssistantRoute> GetRoutePreview(int mapId) const override;
    AssistantPartyOrders GetPartyOrders(std::string_view inviter) const override;

    void ZqAutoObservePickupRequest(uint32_t objectId, int place, int x, int y) override;
    void ZqAutoObservePickupGround(int object, uint32_t objectId, bool marked) override;
    void ZqAutoObservePickupRemoval(uint32_t objectId) override;
    void ZqAutoObservePickupReceipt(uint32_t itemId, int result) override;
    void ZqAutoObservePickupItemAdded(uint32_t itemId, int place, int x, int y) override;
    void ZqAutoNotifyMoneySync() override;
    void NotifySelectDialog(const KUiQuestionAndAnswer&) override;
};
