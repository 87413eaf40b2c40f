#include "screens/end_of_level/gauge_dial.h"

#include "engine/assets/fields.h"

REGISTER_COMPONENT(GaugeDial);

void GaugeDial::Describe(Fields& fields) {
    fields.Required("m_lights", m_lights);
}

void GaugeDial::Light(int sector) {
    for (int i = 0; const Ref<Object>& light : m_lights)
        light->SetActive(i++ == sector);
}
