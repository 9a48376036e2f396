// Included by fragment shaders after the uniform block. On a GPU colours use mediump; positions stay highp.
#ifdef GPU
precision mediump float;
#endif
