package com.harlund.home;

import com.getcapacitor.BridgeActivity;

public class MainActivity extends BridgeActivity {}
