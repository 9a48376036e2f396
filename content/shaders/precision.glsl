// In fragment shaders, behind the shared block: on a card colours take 16 bits. Places stay highp.
#ifdef CARD
precision mediump float;
#endif
