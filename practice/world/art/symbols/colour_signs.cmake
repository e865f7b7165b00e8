# The signs of the five colours, around 0,0 in a field 5 units wide and high. Texts show them, and so
# do the frames of the basic lands.
set(sign_white "M0-2.7L.8-.8L2.7,0L.8,.8L0,2.7L-.8,.8L-2.7,0L-.8-.8z")
set(sign_blue  "M-2.5-.5q1.3-2,2.5-.7t2.5-.3v1.2q-1.3,1.3-2.5,0t-2.5,.8zM-2.5,2q1.3-2,2.5-.7t2.5-.3v1.2q-1.3,1.3-2.5,0t-2.5,.8z")
set(sign_black "M.8-2.5A2.6,2.6,0,1,0,2.5,1A2.3,2.3,0,0,1,.8-2.5z")
set(sign_red   "M.9-2.7L-2,.6H-.2L-1,2.7L2-.7H.2z")
set(sign_green "M-2.2,2.4C-2.6-1.5,0-2.5,2.4-2.4C2.5,.5,1.2,2.5-1.5,1.6z")
