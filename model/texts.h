#pragma once

// The texts of the car's variables: types of shapes, names of tables and of components.
void setTexts();
