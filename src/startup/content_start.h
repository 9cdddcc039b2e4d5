#pragma once

// Signs in at the content service, where the settings name one. Nobody waits for that.
void StartContentService();
