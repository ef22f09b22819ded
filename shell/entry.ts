import './startFonts';
import 'expo-router/entry';
