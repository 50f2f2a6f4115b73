#pragma once

#include "match3/core/basics/base.h"

namespace match3 {

class IEntity;
class IEntityCredit;

// Is told of each tracked piece that was removed by the one who carries this taker.
class IEntityCreditTaker {
public:
    virtual ~IEntityCreditTaker() = default;
    virtual void ReceiveCredit(IEntityCredit& credit) = 0;
};

class IEntityCreditTakerSingleCount : public IEntityCreditTaker {
public:
    virtual int Count() const = 0;
};

// The credit for one tracked piece. The last one to claim it gets it, once, when the piece ends.
class IEntityCredit {
public:
    virtual ~IEntityCredit() = default;
    virtual IEntity& Entity() const = 0;
    virtual Maybe<IEntityCreditTaker> CurrentCreditTaker() const = 0;
    bool HasTaker() const { return static_cast<bool>(CurrentCreditTaker()); }
    virtual bool Given() const = 0;
    virtual void TryTakeCredit(IEntityCreditTaker& taker) = 0;
    virtual bool TryGiveCredit() = 0;
};

// Something that removes pieces, and carries the taker who is credited for them.
class IEntityCreditable {
public:
    virtual ~IEntityCreditable() = default;
    virtual Maybe<IEntityCreditTaker> CreditTaker() const = 0;
    virtual void TrySetCreditTaker(Maybe<IEntityCreditTaker> taker) = 0;
};

}  // namespace match3
