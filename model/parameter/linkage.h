#pragma once
#include "suspension/axle.h"

// The parameters of a linkage, in the groups that the blocks run.
void constructionAxes(SuspensionLinkage& corner);
void uprightJoints(SuspensionLinkage& corner, const Axle& axle, const SuspensionSetup& setup);
void uprightBody(SuspensionLinkage& corner);
void upperArm(SuspensionLinkage& corner);
void lowerArm(SuspensionLinkage& corner);
void trackrod(SuspensionLinkage& corner);
void rockerAndPushrod(SuspensionLinkage& corner);
