// The user's wish to end the batch after the item that is running. Long loops over pages ask for
// it and leave early; nothing is cut off. Any thread.
#pragma once

#include <chrono>
#include <stop_token>

namespace vantorel {

void RequestBatchStop();
void ForgetBatchStop();  // a new batch begins
bool BatchStopRequested();
std::stop_token BatchStop();  // for waits that end with it
// False when the user stopped the batch before the time was over, at once when he had already.
bool PauseInBatch(std::chrono::milliseconds time);

}  // namespace vantorel
