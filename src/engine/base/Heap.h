#pragma once

// Makes the heap return blocks of 8 MB or more to the system as soon as they are freed. By default, the C library
// raises that limit each time such a block is freed; the gaps that large blocks leave in the heap then cost about 10
// MB. With a lower limit, the buffers of each software-rendered frame would be mapped anew. Call it once, when the
// program starts.
void returnLargeBlocks();
