// In fragment shaders, behind the shared block: on a card colours take 16 bits. Places stay highp.
#ifdef GPU
precision mediump float;
#endif
