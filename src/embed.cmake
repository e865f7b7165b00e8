# Writes the bytes of FILE into the header HEADER as the array NAME.
file(READ ${FILE} bytes HEX)
string(REGEX REPLACE "(..)" "0x\\1," bytes "${bytes}")
file(WRITE ${HEADER} "#pragma once\n\ninline constexpr unsigned char ${NAME}[] = {${bytes}};\n")
