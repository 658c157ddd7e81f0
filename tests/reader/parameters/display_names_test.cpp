/*
 * Checks the display names of design tables in eight languages. kLanguages gives the code page and
 * the number of texts for each language, in the order of CKvDTLanguage, so that a position in it
 * can be cast to the enum. The first two tests go through the whole table, once by counted rows
 * and once by the raw rows of kCategories. The others hold known texts and lookups by internal
 * name against it. A missing text is a minus sign in the rows and nullopt in the answers of
 * GetDesignTableDisplayName.
 */
#include "norvlumo/reader/designtable/display_names.h"

#include <gmock/gmock.h>

#include "norvlumo/format/texts.h"
#include "norvlumo/reader/core/base/text_conversion.h"
#include "norvlumo/reader/designtable/display_name_table.h"

namespace norvlumo::testing {
namespace {

using enum CKvDTLanguage;
using ::testing::Contains;

// texts is the number of rows that have a text in the language. English has 1762, French lacks one
// of them and has 1761, and Italian lacks the 279 rows of category 10 and has 1483.
struct Language {
  int codePage;
  // English has 0x100 here, which no byte can reach, so its texts must be pure ASCII.
  int firstHighByte;                 // that its texts may have, beside ASCII
  std::vector<std::int32_t> absent;  // categories
  int texts;
};
// Western texts keep to Latin-1, Korean ones to EUC-KR and Chinese ones to GB 2312.
const Language kLanguages[] = {
    {1252, 0x100, {}, 1762},                // English
    {1252, 0xA1, {}, 1761},                 // French
    {1252, 0xA1, {}, 1761},                 // German
    {1252, 0xA1, {10}, 1483},               // Italian
    {932, 0x80, {}, 1761},                  // Japanese
    {949, 0xA1, {}, 1761},                  // Korean
    {936, 0xA1, {}, 1761},                  // Chinese
    {1251, 0x80, {7, 9, 10, 11, 13}, 836},  // Russian
};

TEST(DisplayNames, CoverTheRowsOfEachLanguage) {
  // Rows of the categories 0 to 15. They add up to 1762, the number of English texts, so a change
  // here has to go with one in kLanguages.
  const std::size_t sizes[] = {0, 3, 15, 165, 9, 22, 247, 34, 101, 464, 279, 121, 272, 28, 2, 0};
  for (std::uint32_t i = 0; i < std::size(kLanguages); ++i) {
    const Language& language = kLanguages[i];
    int texts = 0;
    for (std::int32_t category = 0; category < std::ssize(sizes); ++category) {
      const bool isAbsent = std::ranges::count(language.absent, category) != 0;
      // Goes one row past the end, where there must be no text. An empty category such as 0 is
      // still asked once this way.
      for (std::size_t index = 0; index <= sizes[category]; ++index) {
        const bool isCatalog = category == 10 && index == 278;  // English alone has it
        // For Russian, the categories 7, 9, 10, 11 and 13 drop out with 34, 464, 279, 121 and 28
        // rows, which leaves 1762 - 926 = 836.
        const bool hasText = index < sizes[category] && !isAbsent && !(isCatalog && i != 0);
        const DesignTableName name{category, index};
        EXPECT_EQ(GetDesignTableDisplayName(name, CKvDTLanguage{i}).has_value(), hasText)
            << i << ": " << category << ", " << index;
        texts += hasText;
      }
    }
    EXPECT_EQ(texts, language.texts) << i;
  }
  // The languages end at 7. The number after it gives nothing, even for a row that exists.
  EXPECT_EQ(GetDesignTableDisplayName({1, 0}, CKvDTLanguage{8}), std::nullopt);
}

TEST(DisplayNames, SurviveTheirCodePages) {
  for (std::uint32_t i = 0; i < std::size(kLanguages); ++i) {
    const Language& language = kLanguages[i];
    for (const auto& [category, rows] : design_table_names::kCategories) {
      for (std::size_t index = 0; index < rows.size(); ++index) {
        SCOPED_TRACE(rows[index]);
        // Eight bars make nine fields, and i + 1 below skips the first. The test has to stop here
        // on a wrong count, because the next line uses the field without asking whether it is
        // there.
        ASSERT_EQ(std::ranges::count(std::string_view(rows[index]), '|'), 8);
        const std::string_view written = *FieldOf(rows[index], i + 1);
        if (written == "-") continue;
        // A missing text becomes the minus sign. The rows that have one were skipped above, so it
        // fails the comparison.
        const std::string shown =
            GetDesignTableDisplayName({category, index}, CKvDTLanguage{i}).value_or("-");
        EXPECT_EQ(CodePageToUtf8(shown, language.codePage), written);
        // Where char is signed, a byte from 0x80 up is negative and fails the first condition, so
        // the mask brings it back to 128 to 255 for the second. In French, é is 0xE9 and passes
        // 0xA1, while a control character such as 0x0A fails both.
        EXPECT_TRUE(std::ranges::all_of(
            shown, [&](char byte) { return byte >= ' ' || (byte & 0xFF) >= language.firstHighByte; }));
      }
    }
  }
}

TEST(DisplayNames, AreThoseThatUsersKnow) {
  // clang-format off
  const std::tuple<std::int32_t, std::size_t, const char*> cases[] = {
    {1, 0, "Sketch|Esquisse|Skizze|Schizzo|ｽｹｯﾁ|스케치|草图|Эскиз"},
    {1, 1, "Plane2DL|Plane2DL|Ebene 2DL|Piano 2DL|平面2DL|Plane2DL|平面 2DL|Плоскость2DL"},
    {2, 0, "Product|Produit|Produkt|Prodotto|ﾌﾟﾛﾀﾞｸﾄ|프로덕트|产品|Изделие"},
    {2, 7, "Part Number|Référence|Teilenummer|Numero parte|ﾊﾟｰﾂ番号|파트 번호|零件编号|Номер детали"},
    {3, 3, "Length|Longueur|Länge|Lunghezza|長さ|길이|长度|Длина"},
    {3, 10, "CircleNumber|Nombre cercle|Kreisnummer|Numero circolare|円番号|CircleNumber|圆编号|Номер окружности"},
    {4, 0, "Split|Coupe|Trennen|Taglia|分割|분할|分割|Рассечение"},
    {4, 8, "SecondLimitDepth|Profondeur deuxième limite|Zweite Begrenzungstiefe|ProfonditàSecondoLimite|SecondLimitDepth|SecondLimitDepth|第二限制深度|Глубина второго предела"},
    {5, 0, "Axis System|Repère|Achsensystem|Sistema di assi|座標系|좌표계|轴系|Система координат"},
    {5, 2, "Origin\\X|Origine\\X|Ursprung\\X|Origine\\X|原点\\X|원점\\X|原点\\X|Начало координат\\X"},
    {6, 0, "Point|Point|Punkt|Punto|点|점|点|Точка"},
    {6, 158, "Activity|Activité|Aktivität|Attività|ｱｸﾃｨﾋﾞﾃｨ|액티비티|活动|Операция"},
    {7, 0, "Composites Feature|Feature Composites|Verbundwerkstoffekomponente|Feature composite|複合材ﾌｨｰﾁｬｰ|복합 피처|复合特征|-"},
    {7, 15, "You should not delete|Ne pas détruire !|Darf nicht gelöscht werden|Non cancellare|削除できません|삭제하지 말아야 합니다.|您不应该删除|-"},
    {8, 0, "Sheet Metal Parameter|Paramètre tôlerie|Blechparameter|Parametro di Sheet Metal|ｼｰﾄﾒﾀﾙ ﾊﾟﾗﾒｰﾀ|SheetMetal 매개변수|钣金参数|Параметр листового металла"},
    {8, 90, "Angle Value |Valeur angulaire |Winkelwert|Valore dell'angolo |角度値 |각도 값|角度值 |Значение угла"},
    {9, 1, "Bend Radius|Rayon de cintrage|Biegungsradius|Raggio di piega|曲げ半径|곡률 반경|弯曲半径|-"},
    {9, 463, "Total Operating Weight|Poids opérationnel total |Gesamtbetriebsgewicht|Peso di funzionamento totale|合計運転重量|총 작동 중량|总操作重量|-"},
    {10, 0, "Electrical|Electrique|Electrical|-|エレクトリカル|전기|电气|-"},
    {10, 278, "Catalog|-|-|-|-|-|-|-"},
    {11, 0, "Sheet Metal Parameter|Paramètre tôlerie|Blechparameter|Parametro di Sheet Metal|ｼｰﾄﾒﾀﾙ ﾊﾟﾗﾒｰﾀ|SheetMetal 매개변수|钣金参数|-"},
    {11, 80, "MiniNoRelief and LimitedLinear|Mini sans grugeage et limite linéaire|Minimum - Keine Kontur und Begrenzt - Linear|Mini nessun sovrataglio e Lineare limitato|[小逃げなし]と[境界付直線]|MiniNoRelief 및 LimitedLinear|最小空止裂槽和限制直线|-"},
    {12, 0, "Body|Corps|Körper|Body|ﾎﾞﾃﾞｨｰ|본체|几何体|Тело"},
    {12, 140, "Thickness1|Epaisseur 1|Aufmaß1|Spessore 1|厚み1|Thickness1|厚度 1|Толщина 1"},
    {13, 0, "Stacking Group|Groupe de superpositions|Stapelungsgruppe|Gruppo di sovrapposizione|ｽﾀｯｸ ｸﾞﾙｰﾌﾟ|그룹 스택|堆栈组|-"},
    {13, 27, "Unfold Contour|Contour déplié|Abwicklungskontur|Sviluppa in piano il contorno|展開した輪郭|윤곽 펼치기|展开轮廓|-"},
    {14, 0, "DesignTable|Tabledeparamétrage|Konstruktionstabelle|Tabella di progetto|設計ﾃｰﾌﾞﾙ|디자인테이블|设计表|Проектная таблица"},
    {14, 1, "Relations|Relations|Beziehungen|Relazioni|関係|관계|关系|Отношения"},
  };
  // clang-format on
  for (const auto& [category, index, texts] : cases) {
    for (std::uint32_t i = 0; i < std::size(kLanguages); ++i) {
      const auto shown = GetDesignTableDisplayName({category, index}, CKvDTLanguage{i});
      // These texts have no field in front of the languages, so the field number is i and not i +
      // 1 as in the rows of the table.
      EXPECT_EQ(shown ? CodePageToUtf8(*shown, kLanguages[i].codePage) : "-", FieldOf(texts, i));
    }
  }
  const std::tuple<std::int32_t, std::size_t, std::vector<CKvDTLanguage>> blank[] = {
      {8, 42, {kFrench, kGerman, kItalian, kJapanese, kKorean, kChinese, kRussian}},
      {8, 98, {kFrench, kGerman, kItalian, kJapanese, kKorean, kChinese, kRussian}},
      {8, 96, {kKorean}},
      {10, 255, {kChinese}},
      {10, 256, {kChinese}},
      {10, 257, {kChinese}}};
  for (const auto& [category, index, languages] : blank) {
    for (const CKvDTLanguage language : languages) {
      // nullopt is not equal to a string, so this also shows that the row does have a text, as the
      // counts in kLanguages require.
      EXPECT_EQ(GetDesignTableDisplayName({category, index}, language), "") << category << ", " << index;
    }
  }
  for (std::size_t index = 2; index <= 13; ++index) {  // coordinates of points and axes
    for (std::uint32_t i = 0; i < std::size(kLanguages); ++i) {
      const auto shown = GetDesignTableDisplayName({5, index}, CKvDTLanguage{i}).value_or("");
      // In code page 932 the byte of a backslash can also be the second half of a character, so
      // the search is made in the UTF-8 text and not in the bytes.
      EXPECT_THAT(CodePageToUtf8(shown, kLanguages[i].codePage).value_or(""), Contains('\\'))
          << i << ": " << index;
    }
  }
}

TEST(DisplayNames, AreFoundByInternalName) {
  EXPECT_EQ(LookupDesignTableName("Activity"), (DesignTableName{6, 158}));
  EXPECT_EQ(LookupDesignTableName("TotalOperatingWeight"), (DesignTableName{9, 463}));
  EXPECT_EQ(LookupDesignTableName("length"), std::nullopt);
  EXPECT_EQ(TranslateDesignTableName("DefaultValue", kGerman), "");
  // Without a French text, the internal name comes back as it was given.
  EXPECT_EQ(TranslateDesignTableName("Elec_Catalog", kFrench), "Elec_Catalog");
  EXPECT_EQ(TranslateDesignTableName("ElecCurve", kEnglish), "Flexible Curve");
  // The answer is in bytes of the code page: octal 351 is 0xE9, the é of 1252.
  EXPECT_EQ(GetConstraintDisplayName(kFrench, 3), "Concentricit\351");
  // 9 is past the languages of kLanguages. Constraint 21 still has a name there, but constraint 3
  // has none.
  EXPECT_EQ(GetConstraintDisplayName(CKvDTLanguage{9}, 21), "MajorRadius");
  EXPECT_EQ(GetConstraintDisplayName(CKvDTLanguage{9}, 3), std::nullopt);
}

}  // namespace
}  // namespace norvlumo::testing
