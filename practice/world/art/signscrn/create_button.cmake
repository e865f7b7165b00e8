# The "Create" button of the administrator's form: a blue text button in one piece.
columns("sea u 0 100" tint state x width)
picture_from(buttons/button.svg.in signscrn/sibut01)
