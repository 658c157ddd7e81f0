#include "norvlumo/reader/core/base/kv_callback.h"

#include "norvlumo/reader/core/base/ut_callback.h"

CKvCallback::CKvCallback(std::int32_t outputMode)
    : printer_(std::make_unique<CUtCallback>(static_cast<CUtCallback::Output>(outputMode))) {}

CKvCallback::~CKvCallback() = default;

void CKvCallback::Start(const char* name) { printer_->Start(name); }
void CKvCallback::End(const char* name) { printer_->End(name); }
void CKvCallback::StartPreprocess() { printer_->StartPreprocess(); }
void CKvCallback::EndPreprocess() { printer_->EndPreprocess(); }
void CKvCallback::StartProcess() { printer_->StartProcess(); }
void CKvCallback::EndProcess() { printer_->EndProcess(); }
void CKvCallback::StartPart(const char* name) { printer_->StartPart(name); }
void CKvCallback::EndPart(const char* name) { printer_->EndPart(name); }
void CKvCallback::VisitEntity(const char* name) { printer_->VisitEntity(name); }
void CKvCallback::StartEntity(const char* name) { printer_->StartEntity(name); }
void CKvCallback::EndEntity(const char* name) { printer_->EndEntity(name); }
std::int32_t CKvCallback::Reset() { return printer_->Reset(); }

std::int32_t CKvCallback::PushLevel(std::int32_t entryCount) { return printer_->PushLevel(entryCount); }
void CKvCallback::PopLevel() { printer_->PopLevel(); }
std::int32_t CKvCallback::CountVisit() { return printer_->CountVisit(); }
void CKvCallback::RequestStop() { printer_->RequestStop(); }
bool CKvCallback::IsStopRequested() const { return printer_->IsStopRequested(); }
