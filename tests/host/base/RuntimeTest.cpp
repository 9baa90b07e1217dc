#include <gmock/gmock.h>

#include "host/base/AObject.h"
#include "host/base/DllStatics.h"
#include "host/base/Singleton.h"

namespace {

class TestEntry : public AObject {
    A_RUNTIME_CLASS(TestEntry)
};
class TestPSetEntry : public TestEntry {
    A_RUNTIME_CLASS(TestPSetEntry)
};
class TestQuantityEntry : public TestEntry {
    A_RUNTIME_CLASS(TestQuantityEntry)
};
A_RUNTIME_CLASS_RECORD(TestPSetEntry, TestEntry)
A_RUNTIME_CLASS_RECORD(TestQuantityEntry, TestEntry)
A_RUNTIME_CLASS_RECORD(TestEntry, AObject)

std::vector<std::string> destructionOrder;

struct FirstSingleton {
    ~FirstSingleton() { destructionOrder.push_back("first"); }
};
struct SecondSingleton {
    ~SecondSingleton();
};

DllRoots roots;
DllBasedSingleton<FirstSingleton>* firstHolder = nullptr;
DllBasedSingleton<SecondSingleton>* secondHolder = nullptr;

SecondSingleton::~SecondSingleton() {
    destructionOrder.push_back("second");
    getSingleton(firstHolder, roots);
}

}    // namespace

TEST(AObject, KnowsItsClassAndBases) {
    TestPSetEntry entry;
    AObject* object = &entry;
    EXPECT_EQ(objectCast<TestPSetEntry>(object), &entry);
    EXPECT_TRUE(isKindOf<TestEntry>(object));
    EXPECT_TRUE(isKindOf<AObject>(object));
    EXPECT_FALSE(isKindOf<TestQuantityEntry>(object));
    EXPECT_EQ(objectCast<TestEntry>(static_cast<const AObject*>(nullptr)), nullptr);
    EXPECT_STREQ(object->GetRuntimeClass().name(), "TestPSetEntry");
    EXPECT_EQ(ARuntimeClass::find("TestPSetEntry"), &TestPSetEntry::GetThisClass());
    EXPECT_EQ(ARuntimeClass::find("TestNothing"), nullptr);
    EXPECT_EQ(&TestPSetEntry::_GetBaseClass(), &TestEntry::_GetARunTimeClass());
    EXPECT_EQ(&TestEntry::_GetBaseClass(), &AObject::GetThisClass());
}

TEST(Singleton, IsDestroyedWithItsLibraryInReverseOrder) {
    FirstSingleton& first = getSingleton(firstHolder, roots);
    EXPECT_EQ(&getSingleton(firstHolder, roots), &first);
    getSingleton(secondHolder, roots);
    Singleton::_nukeAllFromOneDll(roots);
    EXPECT_THAT(destructionOrder, testing::ElementsAre("second", "first"));
    EXPECT_EQ(firstHolder, nullptr);
    EXPECT_EQ(roots.newest, nullptr);
}

TEST(DllStatics, AreRegisteredWhileTheLibraryIsLoaded) {
    DllStatics statics{"TestLibrary", &roots}, twin{"TestLibrary", &roots};
    EXPECT_TRUE(statics.DllMainFunc(nullptr, DllReason::ProcessAttach));
    EXPECT_FALSE(twin.DllMainFunc(nullptr, DllReason::ProcessAttach));
    twin.DllMainFunc(nullptr, DllReason::ProcessDetach);
    EXPECT_EQ(DllStatics::find("TestLibrary"), &statics);
    statics.DllMainFunc(nullptr, DllReason::ProcessDetach);
    EXPECT_EQ(DllStatics::find("TestLibrary"), nullptr);
}
