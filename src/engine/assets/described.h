#pragma once

class Fields;

/// A class that data can name and fill: a component, an asset, or a polymorphic record. A plain struct needs no base,
/// only a public `Describe` of its own.
class Described {
public:
    virtual ~Described() = default;

    /// Names each authored field and operation once; that serves loading, copying and saving. It is called often, and
    /// does nothing else. A subclass calls its base's first.
    virtual void Describe(Fields&) {}
};
