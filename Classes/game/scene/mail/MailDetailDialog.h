#pragma once

class MailBase;
class PBase;
class TipDialog;

// A letter that has been opened, with what it brings and the button that claims it. Null without its layout.
TipDialog* openMailDetailDialog(PBase* scene, MailBase* mail);
