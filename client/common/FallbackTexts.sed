# Selects the rows of conststring_en.txt that have a text for native code which other tables of texts may lack, and
# writes each as a C++ initialiser.
/^(DISK_REFUSES|ERROR_WITH_CODE|LOGOUT_UNKNOWN|PAUSE_LEAVE)\t/b write
/^(QUIT_AGAIN|REVIEW_(YES|NO)|ROLE_(FREE|TRIAL)_TIME_OVER)\t/b write
/^LOGIN_(AS_GUEST|GUEST|NAMELESS_CLUB|NEW_ADDRESS|NO_KEYRING|NO_NOTICE|OTHER_CLUB|QUEUED|WITH_ACCOUNT)\t/b write
/^MATCH_(CATCHES_UP|CHECK_BALL|DRAW|NOT_BEGUN|NOT_PLAYABLE|OTHER_ATTRIBUTES|OTHER_VERSION|OUT_OF_REACH|OVER)\t/b write
/^MATCH_(SERVER_ASKED|SERVER_SILENT|TIPS_HOLD|WAITS_FOR_OTHERS|WON|GUIDE_TIP_LooseBall)\t/b write
/^(LEAGUE|MATCH_COMMAND|SHOT_TIMING)_/b write
d
:write
s/\r$//
s/["\\]/\\&/g
s/^([^\t]*)\t(.*)$/{"\1", "\2"},/
