#pragma once

#include "core/skins/skin_system.h"
#include "engine/scene/component.h"

class Renderer;

inline namespace QuillLib {

/// Tells the appliers on its object whose skins to show.
class SkinProvider : public Component {
public:
    /// May be empty.
    std::shared_ptr<SkinInventory> EquippedSkin;

    Ref<SkinItem> GetCurrentSkin(SkinCategory category) const;

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;

    bool m_isPlayerSkin = false;
};

/// Shows one category of the `SkinProvider` beside it. A provider that has no inventory at the start is not followed.
class SkinApplier : public Component {
protected:
    void Describe(Fields& fields) override;
    virtual void OnSkinUpdate(const SkinItem& item) = 0;

private:
    void OnStart() override;
    void OnSkinChanged(SkinCategory category, const Ref<SkinItem>& item);

    SkinCategory m_skinCategory = SkinCategory::BODY_COLOR;
    Ref<SkinProvider> m_skinProvider;
};

class SkinMaterialApplier : public SkinApplier {
    void Describe(Fields& fields) override;
    void OnSkinUpdate(const SkinItem& item) override;

    Ref<Renderer> m_renderer;
};

class SkinTemplateApplier : public SkinApplier {
    void Describe(Fields& fields) override;
    void OnSkinUpdate(const SkinItem& item) override;

    Ref<Object> m_templateSpawnParent;
    Ref<Object> m_lastHat;
};

/// Gives the `SkinProvider` beside it a random outfit, which is not saved.
class BotRandomSkin : public Component {
public:
    struct SkinList {
        std::vector<Ref<SkinItem>> Skins;

        void Describe(Fields& fields);
    };

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;

    std::vector<SkinList> m_skinToUnlock; ///< By `SkinCategory`.
};

} // namespace QuillLib
